type Params = Readonly<Record<string, unknown>>;

export type WithdrawalReturnTarget = {
  pathname: '/withdraw';
  params?: { withdrawalId: string; source: 'agg' | 'legacy' };
};

/** The withdrawal that sent its owner here to sign in, or null when there is none to go back to. */
export function withdrawalReturnTarget({
  returnTo,
  withdrawalId,
  source,
}: Params): WithdrawalReturnTarget | null {
  if (returnTo !== 'withdraw') return null;
  if (withdrawalId == null && source == null) return { pathname: '/withdraw' };
  if (typeof withdrawalId !== 'string' || !/^[a-z0-9][\w-]{0,255}$/i.test(withdrawalId))
    return null;
  if (source !== 'agg' && source !== 'legacy') return null;
  return { pathname: '/withdraw', params: { withdrawalId, source } };
}
