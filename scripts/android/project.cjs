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

/**
 * All that can change around the window. For a change that is missing here, Android would close the window and open a
 * new one.
 */
const CHANGES_WITHOUT_NEW_WINDOW =
  'mcc|mnc|locale|layoutDirection|grammaticalGender|assetsPaths|uiMode|colorMode|fontScale|fontWeightAdjustment|density|' +
  'screenSize|smallestScreenSize|screenLayout|orientation|touchscreen|keyboard|keyboardHidden|navigation';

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
 * WatchfulSockets.kt tells why it is needed. The dispatcher lets more requests run at once: a synchronisation makes
 * some thirty, of which only five would be on their way.
 */
const HTTP_CLIENT = `OkHttpClientProvider.setOkHttpClientFactory {
      OkHttpClientProvider.createClientBuilder()
        .socketFactory(vn.vesk.chat.devicebridge.WatchfulSockets)
        .dispatcher(okhttp3.Dispatcher().apply { maxRequestsPerHost = 20 })
        .build()
    }
    `;

/**
 * Takes care of what has opened the window, or comes to it later: a link, a share, or a tap on a notice. When the
 * system has ended the app, it opens the window again with its first intent, and brings the new one before any script
 * runs. So the window forgets the old intent, and keeps the new one until scripts ask for it. The library for shares
 * knows only plain text as a text, and takes everything of the type "text/plain" for a text, also a file.
 */
const INTENTS = `
  override fun onNewIntent(intent: Intent) {
    nameShare(intent)
    setIntent(intent)
    super.onNewIntent(intent)
  }

  private fun nameShare(intent: Intent) {
    if (intent.action == Intent.ACTION_SEND) {
      intent.putExtra(Intent.EXTRA_TEXT, intent.getCharSequenceExtra(Intent.EXTRA_TEXT)?.toString())
      if (!intent.hasExtra(Intent.EXTRA_STREAM)) {
        intent.type = "text/plain"
      } else if (intent.type == "text/plain") {
        intent.type = "text/*"
      }
    }
  }

  private fun forgetOldIntent(isRestored: Boolean) {
    if (isRestored || intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0) {
      intent = Intent(Intent.ACTION_MAIN)
    }
  }
`;

const FIRST_INTENT = `forgetOldIntent(savedInstanceState != null)
    nameShare(intent)
    `;

module.exports = function withOurProject(config) {
  if (existsSync(path.join(config._internal?.projectRoot ?? '.', PUSH_SETTINGS))) {
    config.android.googleServicesFile = PUSH_SETTINGS;
  }
  return withResources(withManifest(withSigning(withShareScheme(withWindow(withHttpClient(config))))));
};

const withSigning = withChanges(withAppBuildGradle, REFUSAL, [
  [/(buildTypes \{.*? release \{.*?signingConfigs)\.debug/s, '$1.release'],
  [/signingConfigs \{/, `$&${KEY_FROM_ENVIRONMENT}`],
  [/$/, REFUSAL],
]);

const withHttpClient = withChanges(withMainApplication, HTTP_CLIENT, [
  [/import com\.facebook\.react\.defaults\./, 'import com.facebook.react.modules.network.OkHttpClientProvider\n$&'],
  [/loadReactNative\(this\)\n/, `${HTTP_CLIENT}$&`],
]);

const withWindow = withChanges(withMainActivity, INTENTS, [
  [/import android\.os\.Build\n/, 'import android.content.Intent\n$&'],
  [/ReactActivity\(\) \{\n(?=  override fun onCreate)/, `$&${INTENTS}\n`],
  [/super\.onCreate\(/, `${FIRST_INTENT}$&`],
  // From Android 12 on, "Back" would close a window that a notice, a link or a share has opened.
  [/Build\.VERSION\.SDK_INT <= Build\.VERSION_CODES\.R/, 'isTaskRoot'],
]);

/** Changes a file of the template, unless an earlier run has made the addition. */
function withChanges(withFile, addition, changes) {
  return (config) =>
    withFile(config, (mod) => {
      const file = mod.modResults;
      if (!file.contents.includes(addition)) {
        file.contents = changes.reduce((text, [place, by]) => replace(text, place, by), file.contents);
      }
      return mod;
    });
}

/**
 * Names the scheme with which the library announces a share. By itself, the library would write all of the app's
 * schemes into this one text.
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
    AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults).$['android:configChanges'] =
      CHANGES_WITHOUT_NEW_WINDOW;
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

/**
 * Replaces a place in a file's text. Throws if the file lacks it, as that of a new template may. Otherwise a release
 * might be signed with the template's public key. A project that an older version of this file has changed lacks the
 * place, too.
 */
function replace(text, place, by) {
  if (!place.test(text)) {
    throw new Error(
      `The folder "android" is too old: delete it. If there is none, ${place} is missing in a new template.`,
    );
  }
  return text.replace(place, by);
}
