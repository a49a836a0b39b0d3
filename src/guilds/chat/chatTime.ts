/** The time of day of a message, or of now. */
export const chatTime = (at: string | number = Date.now()): string => {
  const date = new Date(at);
  return Number.isNaN(date.getTime())
    ? ''
    : date.toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' });
};
