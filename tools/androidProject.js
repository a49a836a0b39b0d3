const { copyFileSync, mkdirSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withDangerousMod,
  withGradleProperties,
  withMainActivity,
  withMainApplication,
} = require('expo/config-plugins');

const RELEASE = "apply from: '../../tools/release.gradle'";
const OVERLAY = 'android.permission.SYSTEM_ALERT_WINDOW';

// An activity that is made anew loses its screens, and the kits that were to answer it.
const CHANGES_IN_PLACE = [
  'fontScale',
  'density',
  'locale',
  'layoutDirection',
  'colorMode',
  'fontWeightAdjustment',
];

const ON_CREATE = `    // Android starts it again with the link or notification that once opened it.
    val isReturn = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (savedInstanceState != null || isReturn) setIntent(Intent(Intent.ACTION_MAIN))
`;

const ON_NEW_INTENT = `  override fun onNewIntent(intent: Intent) {
    // A link may come before there is anybody to hear of it, who then asks for this one.
    setIntent(intent)
    super.onNewIntent(intent)
  }

`;

const NETWORK_IMPORTS = `import com.facebook.react.modules.network.OkHttpClientFactory
import com.facebook.react.modules.network.OkHttpClientProvider
import java.io.File
import java.util.concurrent.TimeUnit
import okhttp3.Cache
import okhttp3.Dispatcher
`;

const NETWORK = `    // One for all clients: several in the same folder lose track of each other's files.
    val cache = Cache(File(cacheDir, "http-cache"), 10L * 1024 * 1024)
    OkHttpClientProvider.setOkHttpClientFactory(OkHttpClientFactory {
      OkHttpClientProvider.createClientBuilder()
        .cache(cache)
        // At five a time, what a screen needs first waits behind all the markets that it shows.
        .dispatcher(Dispatcher().apply { maxRequestsPerHost = 20 })
        // Unless it is found out, new calls too go over a connection that has died. Any sooner, one
        // that is busy with a photo on a slow line would count as dead.
        .pingInterval(15, TimeUnit.SECONDS)
        .build()
    })
`;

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
    // All texts are English: on an Arabic phone too, charts and sheets must not be turned round.
    app.$['android:supportsRtl'] = 'false';
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    const inPlace = activity['android:configChanges'].split('|');
    activity['android:configChanges'] = [...new Set([...inPlace, ...CHANGES_IN_PLACE])].join('|');
    return project;
  });

const withFreshIntents = (config) =>
  withMainActivity(config, (project) => {
    const { contents } = project.modResults;
    if (!contents.includes(ON_NEW_INTENT)) {
      project.modResults.contents = contents
        .replace(/^import android\.os\.Build$/m, 'import android.content.Intent\n$&')
        .replace(/^ *super\.onCreate\(/m, `${ON_CREATE}$&`)
        .replace(/^ *override fun onCreate\(/m, `${ON_NEW_INTENT}$&`);
    }
    return project;
  });

const withNetwork = (config) =>
  withMainApplication(config, (project) => {
    const { contents } = project.modResults;
    if (!contents.includes(NETWORK)) {
      project.modResults.contents = contents
        .replace(/^import com\.facebook\.react\.PackageList$/m, `${NETWORK_IMPORTS}$&`)
        .replace(/^ *loadReactNative\(this\)$/m, `${NETWORK}$&`);
    }
    return project;
  });

/** A release takes more memory to build than the template allows. */
const withMemory = (config) =>
  withGradleProperties(config, (project) => {
    const memory = project.modResults.find(({ key }) => key === 'org.gradle.jvmargs');
    memory.value = '-Xmx4096m -XX:MaxMetaspaceSize=1024m';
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
  [
    withReleaseSettings,
    withOwnManifest,
    withTransferRules,
    withMaterialTheme,
    withFreshIntents,
    withNetwork,
    withMemory,
  ].reduce((changed, change) => change(changed), config);
