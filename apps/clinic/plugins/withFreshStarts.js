const { CodeGenerator, withMainActivity } = require('expo/config-plugins');

const IMPORTS = `import android.content.Intent
import expo.modules.quickactions.ExpoQuickActionsModule
import expo.modules.quickactions.QuickActionsSingleton`;

const FORGET_FORMER_START = '    if (savedInstanceState != null) setIntent(Intent(this, this::class.java))';

const TAKE_NEW_WISH = `  private var isStarting = true

  override fun onNewIntent(intent: Intent) {
    if (isStarting) {
      setIntent(intent)
      QuickActionsSingleton.launchAction = ExpoQuickActionsModule.convertShortcutIntent(intent)
    }
    super.onNewIntent(intent)
  }

  override fun onResume() {
    super.onResume()
    isStarting = false
  }
`;

/**
 * Android ends applications that are out of sight, and starts them again as they were started before: the same form
 * would open as by the shortcut of this morning, and a shared contact would be offered once more. So that is forgotten,
 * and the link or shortcut that brings the application back takes its place: the scripts that would hear of it don't
 * run yet.
 */
module.exports = (config) =>
  withMainActivity(config, (android) => {
    const add = (tag, anchor, newSrc) => {
      const src = android.modResults.contents;
      const options = { tag, src, newSrc, anchor, offset: 0, comment: '//' };
      android.modResults.contents = CodeGenerator.mergeContents(options).contents;
    };
    add('fresh-start', /super\.onCreate\(null\)/, FORGET_FORMER_START);
    add('new-wish', /override fun onCreate\(/, TAKE_NEW_WISH);
    add('new-wish-imports', /^import /, IMPORTS);
    return android;
  });
