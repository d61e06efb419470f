/**
 * Puts a guarded subclass in place of the widget kit's image provider on Android. One mod swaps
 * the provider's entry in the manifest, the other writes the Java class that the new entry names.
 * Both have to agree on the class name and on the package it lies in.
 */
const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { AndroidConfig, withAndroidManifest, withDangerousMod } = require('expo/config-plugins');

const { ensureToolsAvailable, getMainApplicationOrThrow } = AndroidConfig.Manifest;

const KITS_OWN = 'com.reactnativeandroidwidget.RNWidgetImageProvider';
/**
 * Class, file and manifest entry share this name: Java wants a public class in a file of the same
 * name.
 */
const NAME = 'WidgetPictures';

/**
 * The check comes before the kit opens anything. A caller without a package name, or a phone that
 * resolves no home screen, is refused.
 */
const codeIn = (applicationId) => `package ${applicationId};

import android.content.Intent;
import android.content.pm.PackageManager;
import android.content.pm.ResolveInfo;
import android.net.Uri;
import android.os.ParcelFileDescriptor;
import java.io.FileNotFoundException;

public class ${NAME} extends ${KITS_OWN} {
  @Override
  public ParcelFileDescriptor openFile(Uri uri, String mode) throws FileNotFoundException {
    if (!isAskedByHomeScreen()) throw new FileNotFoundException("Only home screens may show widgets");
    return super.openFile(uri, mode);
  }

  private boolean isAskedByHomeScreen() {
    // Those that came with the phone may place widgets by themselves; others were chosen by its owner.
    int right = getContext().checkCallingPermission("android.permission.BIND_APPWIDGET");
    if (right == PackageManager.PERMISSION_GRANTED) return true;
    Intent home = new Intent(Intent.ACTION_MAIN).addCategory(Intent.CATEGORY_HOME);
    ResolveInfo chosen = getContext().getPackageManager().resolveActivity(home, PackageManager.MATCH_DEFAULT_ONLY);
    return chosen != null && chosen.activityInfo.packageName.equals(getCallingPackage());
  }
}
`;

/**
 * The kit draws widgets into files, and lets every application on the phone read them: patients' names, under names
 * that are easily guessed. Here only home screens may.
 */
module.exports = (config) => {
  withAndroidManifest(config, (android) => {
    // Declares the "tools" namespace, without which the manifest merger could not read the
    // "tools:node" below.
    android.modResults = ensureToolsAvailable(android.modResults);
    const application = getMainApplicationOrThrow(android.modResults);
    // Entries from an earlier run are dropped first, so that a repeated prebuild doesn't add them
    // twice.
    const others = (application.provider ?? []).filter(
      ({ $: provider }) => ![KITS_OWN, `.${NAME}`].includes(provider['android:name']),
    );
    // "remove" strikes only the entry that the library's manifest brings along; its class stays in
    // the build, as the parent of ours.
    application.provider = [
      ...others,
      { $: { 'android:name': KITS_OWN, 'tools:node': 'remove' } },
      {
        $: {
          'android:name': `.${NAME}`,
          // biome-ignore lint/suspicious/noTemplateCurlyInString: the Android build fills it in
          'android:authorities': '${applicationId}.rnwidget.imageprovider',
          'android:exported': 'true',
        },
      },
    ];
    return android;
  });
  return withDangerousMod(config, [
    'android',
    (android) => {
      const applicationId = AndroidConfig.Package.getPackage(android);
      // The folders follow the package: com.example.app gives app/src/main/java/com/example/app.
      const folder = join(android.modRequest.platformProjectRoot, 'app/src/main/java', ...applicationId.split('.'));
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, `${NAME}.java`), codeIn(applicationId));
      return android;
    },
  ]);
};
