/*
 * Generates the Android and iOS projects once, in a temporary copy of the application, and checks
 * what came out. The tests only read that output, as text or as pixels, so they share it and can
 * run in any order. They guard what application settings, plugins and libraries bring about
 * together, which no single source file shows.
 */
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { root, run } from './run.mjs';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-phones-'));
const clinic = join(folder, 'apps/clinic');
const read = (path: string) => readFileSync(join(clinic, path), 'utf8');

/** Every icon is drawn in a dozen sizes, for which a busy machine takes minutes. */
const PREBUILD_DEADLINE_MS = 300_000;

/** Writes the native projects beside copies of all that they are made from. */
beforeAll(async () => {
  mkdirSync(clinic, { recursive: true });
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'));
  for (const name of ['app.json', 'package.json', 'plugins', 'assets']) {
    cpSync(join(root, 'apps/clinic', name), join(clinic, name), { recursive: true });
  }
  // The real one reads every native source of all libraries, which takes a minute.
  const fingerprint = join(clinic, 'node_modules/@expo/fingerprint');
  // Node searches the nearest `node_modules` first, so code that resolves from the application's
  // folder meets this package before the linked ones.
  mkdirSync(fingerprint, { recursive: true });
  writeFileSync(join(fingerprint, 'index.js'), 'exports.createFingerprintAsync = async () => ({ hash: "made-up" });');

  // The domain is made up, and comes back in the test of the passkey entitlement below.
  const env = { CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', PASSKEY_DOMAIN: 'clinic.example' };
  await run('npx', ['expo', 'prebuild', '--no-install'], { cwd: clinic, env });
}, PREBUILD_DEADLINE_MS);
// Removes the link to the packages without following it, so the checkout keeps its own.
afterAll(() => rmSync(folder, { recursive: true }));

/**
 * Group 1 is the permission's name, and the whole match is the tag, in which the test below also
 * looks for `tools:node`.
 */
const RIGHT = /<uses-permission(?:-sdk-23)? [^>]*?android:name="([^"]+)"[^>]*>/g;

it('asks Android for no permission that nothing needs, whatever libraries request', () => {
  const { dependencies } = JSON.parse(read('package.json'));
  const own = [...read('android/app/src/main/AndroidManifest.xml').matchAll(RIGHT)];
  // Libraries bring their permissions in manifests of their own, which the generated one doesn't
  // contain. Only direct dependencies are read here.
  const wished = Object.keys(dependencies)
    .map((name) => join(root, 'node_modules', name, 'android/src/main/AndroidManifest.xml'))
    .filter((manifest) => existsSync(manifest))
    .flatMap((manifest) => [...readFileSync(manifest, 'utf8').matchAll(RIGHT)]);
  // A removal is written as a permission tag, too, so `own` holds it. If a library asks for a
  // permission and the application's manifest marks it with `tools:node="remove"`, the name is
  // found twice and still left out.
  const refused = new Set(own.filter(([line]) => line.includes('tools:node="remove"')).map(([, name]) => name));
  const rights = new Set([...own, ...wished].map(([, name = '']) => name).filter((name) => !refused.has(name)));
  // The list is complete on purpose: a library that asks for something new fails the test until
  // somebody adds the permission here or removes it in the manifest. Names are sorted after their
  // prefix is cut.
  expect([...rights].map((name) => name.replace('android.permission.', '')).sort()).toEqual([
    'ACCESS_COARSE_LOCATION',
    'ACCESS_FINE_LOCATION',
    'ACCESS_NETWORK_STATE',
    'CAMERA',
    'DOWNLOAD_WITHOUT_NOTIFICATION',
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_DATA_SYNC',
    'INTERNET',
    'POST_NOTIFICATIONS',
    'READ_CALENDAR',
    'READ_CONTACTS',
    'READ_EXTERNAL_STORAGE',
    'RECEIVE_BOOT_COMPLETED',
    'REQUEST_INSTALL_PACKAGES',
    'RUN_USER_INITIATED_JOBS',
    'USE_BIOMETRIC',
    'USE_FINGERPRINT',
    'VIBRATE',
    'WAKE_LOCK',
    'WRITE_EXTERNAL_STORAGE',
  ]);
});

/** The functions that an iPhone calls, without those of the class after them. */
const readDelegate = () => read('ios/Quorvelane/AppDelegate.swift').split('\n}\n')[0];

it('keeps patients out of backups, and away from the next phone', () => {
  const manifest = read('android/app/src/main/AndroidManifest.xml');
  expect(manifest).toContain('android:allowBackup="false"');
  // Follows the name in the manifest to the file. Were the attribute missing, reading
  // `undefined.xml` would fail the test.
  const rules = /android:dataExtractionRules="@xml\/(\w+)"/.exec(manifest)?.[1];
  expect(read(`android/app/src/main/res/xml/${rules}.xml`)).not.toContain('<include');
  // The order counts: the folder has to be excluded before React Native starts.
  expect(readDelegate()).toMatch(/didFinishLaunchingWithOptions.*isExcludedFromBackup = true.*startReactNative/s);
});

it('lets Android follow no link or shortcut again when it has ended the application meanwhile', () => {
  const activity = read('android/app/src/main/java/app/quorvelane/clinic/MainActivity.kt');
  // Both patterns check an order: the intent is replaced before the superclass sees it, and the
  // null keeps the saved state from it.
  expect(activity).toMatch(/savedInstanceState != null\) setIntent\(.*super\.onCreate\(null\)/s);
  expect(activity).toMatch(/fun onNewIntent\(.*setIntent\(intent\).*super\.onNewIntent\(intent\)/s);
});

it('lets an iPhone tell of photos that were sent while the application was closed', () => {
  expect(readDelegate()).toContain('handleEventsForBackgroundURLSession');
});

it('speaks Arabic wherever the system speaks for the application', () => {
  expect(read('android/app/src/main/res/values/strings.xml')).toContain('<string name="app_name">كورفيلان</string>');
  const info = read('ios/Quorvelane/Info.plist');
  // Pairs a key only with a string that follows it directly; keys with arrays or booleans drop
  // out.
  const texts = Object.fromEntries(
    [...info.matchAll(/<key>(\w+)<\/key>\s*<string>([^<]*)/g)].map(([, key, text]) => [key, text]),
  );
  expect(texts).toMatchObject({ CFBundleDevelopmentRegion: 'ar', CFBundleDisplayName: 'كورفيلان' });
  const reasons = Object.entries(texts).filter(([key]) => key?.endsWith('UsageDescription'));
  // Without them an iPhone ends the application: at the question for a face, and at "Save image" in the share sheet.
  const needed = ['NSFaceIDUsageDescription', 'NSPhotoLibraryAddUsageDescription'];
  expect(reasons.map(([key]) => key)).toEqual(expect.arrayContaining(needed));
  // One Latin letter is enough to count a reason as untranslated, so a brand name in Latin script
  // would fail, too.
  expect(reasons.filter(([, text]) => /[a-z]/i.test(text ?? ''))).toEqual([]);
});

it('asks Apple for passkeys of the named domain, and for no pushed messages', () => {
  const rights = read('ios/Quorvelane/Quorvelane.entitlements');
  expect(rights).toContain('<string>webcredentials:clinic.example</string>');
  expect(rights).not.toContain('aps-environment');
});

const GROUND = [0x2b, 0x6c, 0x75];
const ANDROID = 'android/app/src/main/res';

it.each([
  // Apple takes no icon through which anything could be seen.
  ['ios/Quorvelane/Images.xcassets/AppIcon.appiconset/App-Icon-1024x1024@1x.png', GROUND],
  [`${ANDROID}/mipmap-xxxhdpi/ic_launcher_foreground.webp`, 'transparent'],
  [`${ANDROID}/mipmap-xxxhdpi/ic_launcher_monochrome.webp`, 'transparent'],
  [`${ANDROID}/drawable-xxxhdpi/notification_icon.png`, 'transparent'],
])('draws the tooth on its ground: %s', async (path, ground) => {
  // Raw pixels lie row by row, with `channels` bytes each: three without transparency, four with
  // it.
  const { data, info } = await sharp(join(clinic, path)).raw().toBuffer({ resolveWithObject: true });
  const pixelAt = (x: number, y: number) => {
    // In a picture 1024 pixels wide and high, 0.02 gives column and row 20, so pixel 20 × 1024 +
    // 20 = 20500, which starts at byte 61500 with three channels.
    const start = (Math.floor(y * info.height) * info.width + Math.floor(x * info.width)) * info.channels;
    // Without a fourth channel a pixel counts as opaque. Only an opacity of exactly 0 is called
    // transparent.
    const [red, green, blue, opacity = 255] = data.subarray(start, start + info.channels);
    return opacity === 0 ? 'transparent' : [red, green, blue];
  };
  // The first point lies near the corner, where only the ground is; the second just above the
  // middle, where the tooth has to be pure white.
  expect([pixelAt(0.02, 0.02), pixelAt(0.5, 0.45)]).toEqual([ground, [255, 255, 255]]);
});
