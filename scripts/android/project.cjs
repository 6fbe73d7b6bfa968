// Adds to Expo's template what our Android project needs. `expo prebuild` runs this, as app.json says.
const {cpSync, existsSync} = require('node:fs');
const path = require('node:path');

const {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
  withDangerousMod,
  withMainActivity,
  withMainApplication,
  withStringsXml,
} = require('expo/config-plugins');

const PUSH_SETTINGS = './google-services.json';

/** These are declared optional, or a store would hide the app from devices without them because of its permissions. */
const OPTIONAL_FEATURES = ['bluetooth', 'camera', 'camera.autofocus', 'microphone', 'telephony'];

/** From Android 11 on, an app needs no permission to save photos in the gallery. */
const LAST_LEVEL_WITH_STORAGE = '29';

const KEY_FROM_ENVIRONMENT = `
        release {
            def keystore = System.getenv('ANDROID_KEYSTORE')
            if (keystore) {
                storeFile rootDir.parentFile.toPath().resolve(keystore).toFile()
                storePassword System.getenv('ANDROID_KEYSTORE_PASSWORD')
                keyAlias System.getenv('ANDROID_KEY_ALIAS')
                keyPassword System.getenv('ANDROID_KEY_PASSWORD') ?: System.getenv('ANDROID_KEYSTORE_PASSWORD')
            }
        }`;

const REFUSAL = `
tasks.matching { it.name == 'preReleaseBuild' }.configureEach {
    doFirst {
        def missing = ['ANDROID_KEYSTORE', 'ANDROID_KEYSTORE_PASSWORD', 'ANDROID_KEY_ALIAS'].findAll { !System.getenv(it) }
        if (missing) {
            throw new GradleException('A release is signed with your own key. Set ' + missing.join(', ') + ' (see README.md).')
        }
    }
}
`;

/**
 * WatchfulSockets.kt tells why it is needed. And a synchronisation asks some thirty things at once, of which only five would
 * be on their way.
 */
const HTTP_CLIENT = `OkHttpClientProvider.setOkHttpClientFactory {
      OkHttpClientProvider.createClientBuilder()
        .socketFactory(vn.vesk.chat.devicebridge.WatchfulSockets)
        .dispatcher(okhttp3.Dispatcher().apply { maxRequestsPerHost = 20 })
        .build()
    }
    `;

/**
 * Mends two faults. When a plain text file is shared, the library sees only a text and no file. And when the system
 * brings the app back, it hands over an old share again.
 */
const SHARE_FILTER = `
  override fun onNewIntent(intent: android.content.Intent) {
    nameSharedFile(intent)
    super.onNewIntent(intent)
  }

  private fun nameSharedFile(intent: android.content.Intent) {
    if (intent.type == "text/plain" && intent.hasExtra(android.content.Intent.EXTRA_STREAM)) {
      intent.type = "text/*"
    }
  }

  private fun forgetOldShare(isRestored: Boolean) {
    val isFromHistory = intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if ((isRestored || isFromHistory) && intent.action.orEmpty().startsWith(android.content.Intent.ACTION_SEND)) {
      intent = android.content.Intent(android.content.Intent.ACTION_MAIN)
    }
  }
`;

const SHARE_CHECK = `forgetOldShare(savedInstanceState != null)
    nameSharedFile(intent)
    `;

module.exports = function withOurProject(config) {
  if (existsSync(path.join(config._internal?.projectRoot ?? '.', PUSH_SETTINGS))) {
    config.android.googleServicesFile = PUSH_SETTINGS;
  }
  return withResources(withManifest(withSigning(withShareScheme(withShares(withHttpClient(config))))));
};

function withSigning(config) {
  return withAppBuildGradle(config, (mod) => {
    const gradle = mod.modResults;
    // An existing project has been changed before.
    if (gradle.contents.includes(REFUSAL)) {
      return mod;
    }
    gradle.contents = replace(gradle.contents, /(buildTypes \{.*? release \{.*?signingConfigs)\.debug/s, '$1.release');
    gradle.contents = replace(gradle.contents, /signingConfigs \{/, `$&${KEY_FROM_ENVIRONMENT}`) + REFUSAL;
    return mod;
  });
}

function withHttpClient(config) {
  return withMainApplication(config, (mod) => {
    const application = mod.modResults;
    if (!application.contents.includes(HTTP_CLIENT)) {
      application.contents = replace(
        application.contents,
        /import com\.facebook\.react\.defaults\./,
        'import com.facebook.react.modules.network.OkHttpClientProvider\n$&',
      );
      application.contents = replace(application.contents, /loadReactNative\(this\)\n/, `${HTTP_CLIENT}$&`);
    }
    return mod;
  });
}

function withShares(config) {
  return withMainActivity(config, (mod) => {
    const activity = mod.modResults;
    if (!activity.contents.includes(SHARE_FILTER)) {
      activity.contents = replace(
        activity.contents,
        /class MainActivity : ReactActivity\(\) \{\n/,
        `$&${SHARE_FILTER}\n`,
      );
      activity.contents = replace(activity.contents, /super\.onCreate\(/, `${SHARE_CHECK}$&`);
    }
    return mod;
  });
}

/**
 * The library announces a share with this scheme. By itself it would write all of the app's schemes into the one text.
 */
function withShareScheme(config) {
  return withStringsXml(config, (mod) => {
    const [scheme] = mod.scheme;
    const item = AndroidConfig.Resources.buildResourceItem({
      name: 'share_into_scheme',
      value: scheme,
      translatable: false,
    });
    mod.modResults = AndroidConfig.Strings.setStringItem([item], mod.modResults);
    return mod;
  });
}

function withManifest(config) {
  return withAndroidManifest(config, (mod) => {
    const {manifest} = mod.modResults;
    Object.assign(AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults).$, {
      'android:networkSecurityConfig': '@xml/network_security_config',
      'android:dataExtractionRules': '@xml/data_extraction_rules',
    });
    manifest['uses-feature'] = OPTIONAL_FEATURES.map((name) => ({
      $: {'android:name': `android.hardware.${name}`, 'android:required': 'false'},
    }));
    for (const {$: permission} of manifest['uses-permission']) {
      if (permission['android:name'].endsWith('_EXTERNAL_STORAGE')) {
        permission['android:maxSdkVersion'] = LAST_LEVEL_WITH_STORAGE;
        // A library declares the same permission without a limit. This puts our whole entry in the place of others.
        permission['tools:node'] = 'replace';
        delete permission['tools:replace'];
      }
    }
    return mod;
  });
}

function withResources(config) {
  return withDangerousMod(config, [
    'android',
    (mod) => {
      cpSync(path.join(__dirname, 'res'), path.join(mod.modRequest.platformProjectRoot, 'app/src/main/res'), {
        recursive: true,
      });
      return mod;
    },
  ]);
}

/** Throws if a new template lacks the place. Otherwise a release might be signed with the template's public key. */
function replace(text, place, by) {
  if (!place.test(text)) {
    throw new Error(`The template of the Android project has changed: ${place} was not found.`);
  }
  return text.replace(place, by);
}
