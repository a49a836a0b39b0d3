/** A browser doesn't tell. */
export const isScreenReaderOn = async (): Promise<boolean> => false;
