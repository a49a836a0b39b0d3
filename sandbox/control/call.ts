/** Posts to a running sandbox's own addresses, the ones that steer it. */
export const callerAt =
  (address: string) =>
  async <T>(path: string, body: unknown = {}): Promise<T> => {
    const reply = await fetch(`${address}/${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
    const text = await reply.text();
    if (!reply.ok) throw new Error(`${address}/${path}: ${reply.status} ${text}`);
    return JSON.parse(text);
  };
