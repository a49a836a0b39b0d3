const { copyFileSync, mkdirSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withDangerousMod,
} = require('expo/config-plugins');

const RELEASE = "apply from: '../../tools/release.gradle'";
const OVERLAY = 'android.permission.SYSTEM_ALERT_WINDOW';

const withReleaseSettings = (config) =>
  withAppBuildGradle(config, (project) => {
    const { contents } = project.modResults;
    if (!contents.includes(RELEASE)) project.modResults.contents = `${contents}\n${RELEASE}\n`;
    return project;
  });

const withOwnManifest = (config) =>
  withAndroidManifest(config, (project) => {
    const { manifest } = project.modResults;
    // Only the developer menu draws over other apps, and the debug manifest asks for it itself.
    manifest['uses-permission'] = manifest['uses-permission']?.filter(
      ({ $ }) => $['android:name'] !== OVERLAY,
    );
    const app = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
    // From Android 12 on, `allowBackup` alone doesn't stop a transfer to the next phone.
    app.$['android:dataExtractionRules'] = '@xml/transfer_rules';
    return project;
  });

const withTransferRules = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const { platformProjectRoot, projectRoot } = project.modRequest;
      const folder = join(platformProjectRoot, 'app/src/main/res/xml');
      mkdirSync(folder, { recursive: true });
      copyFileSync(
        join(projectRoot, 'tools/transferRules.xml'),
        join(folder, 'transfer_rules.xml'),
      );
      return project;
    },
  ]);

/**
 * Stripe's identity check takes the app's theme, and crashes unless it is a Material one. The
 * bridge is one that leaves every switch, cursor and alert as it was.
 */
const withMaterialTheme = (config) =>
  withAndroidStyles(config, (project) => {
    const { Styles } = AndroidConfig;
    const theme = Styles.getStyleParent(project.modResults, Styles.getAppThemeGroup());
    theme.$.parent = 'Theme.MaterialComponents.DayNight.NoActionBar.Bridge';
    return project;
  });

/** What the native project needs beyond the packages' own settings. */
module.exports = (config) =>
  withMaterialTheme(withTransferRules(withOwnManifest(withReleaseSettings(config))));
