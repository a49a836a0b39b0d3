// Jest runs with the phone's fetch, which reaches nothing here. A test that starts a sandbox means
// to talk to it, so it gets Node's own back.
const nodeFetch: unknown = Reflect.get(globalThis, 'originalfetch');
if (typeof nodeFetch === 'function') {
  Object.defineProperty(globalThis, 'fetch', {
    value: nodeFetch,
    configurable: true,
    writable: true,
  });
}

export {};
