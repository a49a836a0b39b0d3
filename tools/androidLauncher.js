/**
 * Gives the Android project a separate activity for the app's icon. The manifest change moves the
 * launcher filter from the main activity to LaunchActivity, and the file change writes that class
 * into the app's package. A last change makes the main activity test whether it is the task's root
 * instead of the Android version.
 */
const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withDangerousMod,
  withMainActivity,
} = require('expo/config-plugins');

const isLauncher = ({ category = [] }) =>
  category.some(({ $ }) => $['android:name'] === 'android.intent.category.LAUNCHER');

const withIcon = (config) =>
  withAndroidManifest(config, (project) => {
    const app = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
    const main = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const filters = main['intent-filter'];
    // Without a launcher filter on the main activity there is nothing to move, so a second run
    // adds no second LaunchActivity.
    if (!filters.some(isLauncher)) return project;
    main['intent-filter'] = filters.filter((filter) => !isLauncher(filter));
    const { 'android:theme': theme, 'android:screenOrientation': orientation } = main.$;
    // Exported, because the home screen that starts it is another app.
    app.activity.push({
      $: {
        'android:name': '.LaunchActivity',
        'android:exported': 'true',
        'android:theme': theme,
        'android:screenOrientation': orientation,
      },
      'intent-filter': filters.filter(isLauncher),
    });
    return project;
  });

const withLaunchActivity = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const { platformProjectRoot, projectRoot } = project.modRequest;
      const name = project.android.package;
      const code = readFileSync(join(projectRoot, 'tools/LaunchActivity.java'), 'utf8');
      // The package gives the folder, com.a.b becoming com/a/b, and the same name heads the Java
      // code.
      const folder = join(platformProjectRoot, 'app/src/main/java', ...name.split('.'));
      writeFileSync(join(folder, 'LaunchActivity.java'), `package ${name};\n\n${code}`);
      return project;
    },
  ]);

/** From Android 12 on, only an app whose icon opens the main activity stays alive when it is left. */
const withLifeAfterBack = (config) =>
  withMainActivity(config, (project) => {
    project.modResults.contents = project.modResults.contents.replace(
      'Build.VERSION.SDK_INT <= Build.VERSION_CODES.R',
      'isTaskRoot',
    );
    return project;
  });

/** Lets people come back by the app's icon to a page that a kit has opened. */
module.exports = (config) => withLifeAfterBack(withLaunchActivity(withIcon(config)));
