const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');

const TEXTS = /(?=if provider\.hasItemConformingToTypeIdentifier\(UTType\.text\.identifier\))/;
const CONTACTS = `if provider.hasItemConformingToTypeIdentifier(UTType.vCard.identifier) {
      return await handleFile(provider, type: .file, utType: .vCard)
    }

    `;
const NAME = /(?<=<key>CFBundleDisplayName<\/key>\s*<string>)[^<]*/;
const LANGUAGE = /(?<=<key>CFBundleDevelopmentRegion<\/key>\s*<string>)[^<]*/;

const edit = (path, place, text) => {
  const content = readFileSync(path, 'utf8');
  if (!place.test(content)) throw new Error(`expo-sharing writes another ${path} than before: look again`);
  writeFileSync(
    path,
    content.replace(place, () => text),
  );
};

/**
 * Completes what expo-sharing adds to an iPhone's share sheet. The address book shares a contact as data, which would
 * be taken for a text and dropped; and the entry would have the package's name and speak English. Stands before
 * expo-sharing in app.json: of two plugins, the last writes first.
 */
module.exports = (config) =>
  withDangerousMod(config, [
    'ios',
    (ios) => {
      const extension = join(ios.modRequest.platformProjectRoot, 'expo-sharing-extension');
      edit(join(extension, 'ShareIntoViewController.swift'), TEXTS, CONTACTS);
      edit(join(extension, 'Info.plist'), NAME, ios.web.name);
      edit(join(extension, 'Info.plist'), LANGUAGE, ios.web.lang);
      return ios;
    },
  ]);
