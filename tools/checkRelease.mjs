import { tsImport } from 'tsx/esm/api';

const rules = await tsImport('../src/server/releaseRules.ts', import.meta.url);

// What the app will carry is in the environment, as when Gradle bundles it.
try {
  rules.validateReleaseEmbedEnvironment(process.env);
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
}
