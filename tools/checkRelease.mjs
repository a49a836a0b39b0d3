import { tsImport } from 'tsx/esm/api';

const rules = await tsImport('../src/server/releaseRules.ts', import.meta.url);

// What the app will carry is in the environment, as when Gradle bundles it. Without Expo's prefix it
// wouldn't reach the app.
const settings = Object.entries(process.env).flatMap(([name, value]) => {
  if (name.startsWith('EXPO_PUBLIC_')) return [[name.slice('EXPO_PUBLIC_'.length), value]];
  return name.startsWith('EXPO_NO_') ? [[name, value]] : [];
});
try {
  rules.validateReleaseEmbedEnvironment(Object.fromEntries(settings));
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
}
