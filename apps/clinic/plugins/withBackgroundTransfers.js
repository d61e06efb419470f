const { CodeGenerator, withAppDelegate } = require('expo/config-plugins');

const HANDLER = `
  public override func application(
    _ application: UIApplication,
    handleEventsForBackgroundURLSession identifier: String,
    completionHandler: @escaping () -> Void
  ) {
    RNBackgroundDownloader.setCompletionHandlerWithIdentifier(identifier, completionHandler: completionHandler)
  }`;

/**
 * iOS tells the application of transfers that have ended without it. The downloader's own plugin writes the function
 * for that into the file's last class, where the system never calls it, and leaves it out if there is one. Stands after
 * that plugin in app.json: of two plugins, the last writes first.
 */
module.exports = (config) =>
  withAppDelegate(config, (ios) => {
    const { contents } = CodeGenerator.mergeContents({
      tag: 'background-transfers',
      src: ios.modResults.contents,
      newSrc: HANDLER,
      anchor: /^class ReactNativeDelegate/,
      // Before the end of the class above.
      offset: -2,
      comment: '//',
    });
    ios.modResults.contents = contents;
    return ios;
  });
