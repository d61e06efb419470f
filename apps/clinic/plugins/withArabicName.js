const { AndroidConfig, withInfoPlist, withStringsXml } = require('expo/config-plugins');

/**
 * The name under the icon is that of the web application. The one in Latin letters is for folders and targets of the
 * native projects, which take no others.
 */
module.exports = (config) => {
  withStringsXml(config, (android) => {
    const name = AndroidConfig.Resources.buildResourceItem({ name: 'app_name', value: android.web.name });
    AndroidConfig.Strings.setStringItem([name], android.modResults);
    return android;
  });
  return withInfoPlist(config, (ios) => {
    ios.modResults.CFBundleDisplayName = ios.web.name;
    return ios;
  });
};
