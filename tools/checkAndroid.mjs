/*
 * Generates the native Android project in a temporary folder and tests the Gradle, manifest,
 * Kotlin, Java and resource files that come out of it against a table of named rules. The release
 * check runs as a second process, and its refusal is one of the results tested. Both have to
 * finish before the table is built, because its conditions are worked out on the spot. A rule that
 * fails is printed and sets exit code 1, while an expected file that is absent ends the script
 * with an exception.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { root, run } from './setup.mjs';

// Writes the native project into a folder of its own, and reads there what a release would carry.
const place = mkdtempSync(join(tmpdir(), 'murn-android-'));
// Registered before the first step that can fail: `run` ends the process itself, and this handler
// still clears the folder then. Removing a link leaves the real `assets` and `node_modules` as
// they are.
process.on('exit', () => rmSync(place, { recursive: true, force: true }));

for (const name of ['app.json', 'app.config.js', 'package.json', 'tools']) {
  // Copies, because prebuild may rewrite `package.json` and must not touch the one in the
  // checkout.
  cpSync(join(root, name), join(place, name), { recursive: true });
}
for (const name of ['assets', 'node_modules']) {
  // The type 'junction' counts on Windows alone, where it makes a folder link without special
  // rights.
  symlinkSync(join(root, name), join(place, name), 'junction');
}
// The Firebase rule below compares the generated `google-services.json` with this same text, so
// the two must change together.
writeFileSync(join(place, 'firebase.json'), '{}');
run('Native project', 'npx', ['expo', 'prebuild', '-p', 'android', '--no-install'], {
  cwd: place,
  env: {
    ...process.env,
    CI: '1',
    EXPO_OFFLINE: '1',
    EXPO_NO_TELEMETRY: '1',
    MURN_EDITION: 'play',
    MURN_GOOGLE_SERVICES: 'firebase.json',
  },
});

/**
 * Here a failure is the wanted outcome, so this can't go through `run`, which would end the
 * process. The encoding makes `stderr` a string, which the rule's `startsWith` needs.
 */
const releaseCheck = spawnSync(process.execPath, ['tools/checkRelease.mjs'], {
  cwd: root,
  env: { ...process.env, EXPO_PUBLIC_MURN_RELEASE_TARGET: 'none' },
  encoding: 'utf8',
});

const read = (file) => readFileSync(join(place, 'android/app', file), 'utf8');
const gradle = read('build.gradle');
const manifest = read('src/main/AndroidManifest.xml');
const activity = read('src/main/java/app/murn/mobile/MainActivity.kt');
const application = read('src/main/java/app/murn/mobile/MainApplication.kt');
/**
 * A permission that is listed only to be taken out doesn't count:
 * `android.permission.READ_CONTACTS" tools:node="remove"` gives false. The lookahead stops at the
 * next `>`, so the mark on a later element has no effect.
 */
const asksFor = (permission) =>
  new RegExp(`android\\.permission\\.${permission}"(?![^>]*tools:node="remove")`).test(manifest);

/**
 * Each key is the sentence printed when its value is false, so it states what should hold.
 * Splitting the manifest at the launcher category and getting 2 pieces means that it occurs
 * exactly once: without it there would be 1 piece, with two of them 3.
 */
const rules = {
  'the environment numbers and signs releases':
    /^apply from: '\.\.\/\.\.\/tools\/release\.gradle'$/m.test(gradle),
  'a release with other settings than the reviewed ones is refused':
    releaseCheck.status === 1 && releaseCheck.stderr.startsWith('MURN_RELEASE_TARGET must select'),
  'the edition for Google Play has the package that leaves updates to it':
    gradle.includes("applicationId 'app.murn.mobile'") &&
    readFileSync(join(root, 'src/shell/UpdateGate.tsx'), 'utf8').includes("'app.murn.mobile'"),
  'a return opens no old link, and a new one is not lost':
    /if \(savedInstanceState != null .*setIntent\(Intent\(Intent\.ACTION_MAIN\)\)[^}]*super\.onCreate/.test(
      activity,
    ) && /fun onNewIntent[^}]*setIntent\(intent\)\s*super\.onNewIntent/.test(activity),
  'a screen’s requests go out together, and none over a dead connection':
    /^import okhttp3\.Dispatcher$/m.test(application) &&
    /maxRequestsPerHost = 20 .*pingInterval\(.*loadReactNative\(this\)/s.test(application),
  'a change of text size, display size or language leaves the screens alone':
    /configChanges="[^"]*\|fontScale\|density\|locale\|layoutDirection\|/.test(manifest),
  'whoever comes back by the icon finds a kit’s page still open':
    manifest.split('android.intent.category.LAUNCHER').length === 2 &&
    /"\.LaunchActivity"[^>]*>\s*<intent-filter>\s*<action android:name="android\.intent\.action\.MAIN"/.test(
      manifest,
    ) &&
    read('src/main/java/app/murn/mobile/LaunchActivity.java').startsWith(
      'package app.murn.mobile;',
    ) &&
    /if \(isTaskRoot\) \{\s*if \(!moveTaskToBack/.test(activity),
  'an Arabic phone turns nothing round': manifest.includes('android:supportsRtl="false"'),
  'Firebase is set up':
    read('google-services.json') === '{}' && gradle.includes('com.google.gms.google-services'),
  'pushes have a channel': /default_notification_channel_id" android:value="\w+"/.test(manifest),
  'nothing is backed up or carried to another phone':
    manifest.includes('android:allowBackup="false"') &&
    manifest.includes('android:dataExtractionRules="@xml/transfer_rules"') &&
    read('src/main/res/xml/transfer_rules.xml').includes('<device-transfer>'),
  'Stripe’s identity check finds a Material theme':
    /name="AppTheme" parent="Theme\.MaterialComponents\./.test(
      read('src/main/res/values/styles.xml'),
    ),
  'contacts can be read': asksFor('READ_CONTACTS'),
  'a release asks for nothing that it does not use': !(
    asksFor('SYSTEM_ALERT_WINDOW') ||
    asksFor('RECORD_AUDIO') ||
    asksFor('WRITE_CONTACTS')
  ),
};
const broken = Object.keys(rules).filter((rule) => !rules[rule]);
for (const rule of broken) console.error(`✗ No longer true: ${rule}`);
process.exitCode = broken.length > 0 ? 1 : 0;
