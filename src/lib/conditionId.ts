/** A market's own id, which tells a rung that trades by itself from an outcome of its market. */
export const isConditionId = (id: unknown): id is string =>
  typeof id === 'string' && /^0x[\da-f]{64}$/i.test(id);

/** Whether a question's answers are markets of their own, each with its prices and its end. */
export const areMarkets = (answers: readonly { id?: unknown }[]): boolean =>
  answers.some(({ id }) => isConditionId(id));
