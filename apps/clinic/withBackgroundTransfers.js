const { withAppDelegate } = require('expo/config-plugins');

const CLASS_END = /(?=\n\}\s+class ReactNativeDelegate)/;
const HANDLER = `

  public override func application(
    _ application: UIApplication,
    handleEventsForBackgroundURLSession identifier: String,
    completionHandler: @escaping () -> Void
  ) {
    RNBackgroundDownloader.setCompletionHandlerWithIdentifier(identifier, completionHandler: completionHandler)
  }`;

/**
 * iOS tells the application of transfers that have ended without it. The downloader's own plugin writes the function for
 * that into the file's last class, where the system never calls it, and leaves it out if there is one. Stands after that
 * plugin in app.json: of two plugins, the last writes first.
 */
module.exports = (config) =>
  withAppDelegate(config, (ios) => {
    const { contents } = ios.modResults;
    if (!CLASS_END.test(contents)) throw new Error('Expo writes another AppDelegate.swift than before: look again');
    ios.modResults.contents = contents.replace(CLASS_END, () => HANDLER);
    return ios;
  });
