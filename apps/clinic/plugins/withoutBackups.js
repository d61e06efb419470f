const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  CodeGenerator,
  withAndroidManifest,
  withAppDelegate,
  withDangerousMod,
} = require('expo/config-plugins');

const RULES = 'data_extraction_rules';
const DOMAINS = ['root', 'file', 'database', 'sharedpref', 'external'].concat([
  'device_root',
  'device_file',
  'device_database',
  'device_sharedpref',
]);
const NOTHING = DOMAINS.map((domain) => `    <exclude domain="${domain}" />`).join('\n');
const rules = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
  <cloud-backup>
${NOTHING}
  </cloud-backup>
  <device-transfer>
${NOTHING}
  </device-transfer>
</data-extraction-rules>
`;

// "Documents" has photos, papers, the session and other small values; "Library" has the databases. Marked folders keep
// out also what is written there later, such as a database's side files.
const MARK_FOLDERS = `    for place in [FileManager.SearchPathDirectory.documentDirectory, .libraryDirectory] {
      guard let folder = FileManager.default.urls(for: place, in: .userDomainMask).first else { continue }
      let contents = try? FileManager.default.contentsOfDirectory(at: folder, includingPropertiesForKeys: nil)
      for var item in [folder] + (contents ?? []) {
        var values = URLResourceValues()
        values.isExcludedFromBackup = true
        try? item.setResourceValues(values)
      }
    }`;

/**
 * Patients and the key to them stay on the phone: neither the owner's cloud nor their next phone gets a copy. All of it
 * is on the server, for whoever signs in. "allowBackup" in app.json says so to older Androids; from 12 on it no longer
 * holds for what one phone hands to the next.
 */
module.exports = (config) => {
  withAndroidManifest(config, (android) => {
    const { ensureToolsAvailable, getMainApplicationOrThrow } = AndroidConfig.Manifest;
    android.modResults = ensureToolsAvailable(android.modResults);
    Object.assign(getMainApplicationOrThrow(android.modResults).$, {
      'android:dataExtractionRules': `@xml/${RULES}`,
      // A library that says otherwise would else end the build.
      'tools:replace': 'android:allowBackup,android:dataExtractionRules',
    });
    return android;
  });
  withDangerousMod(config, [
    'android',
    (android) => {
      const folder = join(android.modRequest.platformProjectRoot, 'app/src/main/res/xml');
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, `${RULES}.xml`), rules);
      return android;
    },
  ]);
  return withAppDelegate(config, (ios) => {
    const { contents } = CodeGenerator.mergeContents({
      tag: 'no-backups',
      src: ios.modResults.contents,
      newSrc: MARK_FOLDERS,
      anchor: /let delegate = ReactNativeDelegate\(\)/,
      offset: 0,
      comment: '//',
    });
    ios.modResults.contents = contents;
    return ios;
  });
};
