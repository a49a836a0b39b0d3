/** A market's own id, which tells a rung that trades by itself from an outcome of its market. */
export const isConditionId = (id: unknown): id is string =>
  typeof id === 'string' && /^0x[\da-f]{64}$/i.test(id);
