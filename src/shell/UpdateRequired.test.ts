import { downloadHost } from './UpdateRequired';

test.each([
  ['https://www.murn.test/android', 'murn.test/android'],
  ['HTTPS://WWW.murn.test///', 'murn.test'],
  ['files.murn.test/a', 'files.murn.test/a'],
])('%s reads as %s', (address, host) => {
  expect(downloadHost(address)).toBe(host);
});
