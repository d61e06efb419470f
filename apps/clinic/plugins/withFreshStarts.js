const { CodeGenerator, withMainActivity } = require('expo/config-plugins');

const FORGET_FORMER_START = '    if (savedInstanceState != null) setIntent(android.content.Intent(this, this::class.java))';

const TAKE_NEW_LINK = `  private var isStarting = true

  override fun onNewIntent(intent: android.content.Intent) {
    if (isStarting) setIntent(intent)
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
 * and a link that brings the application back takes its place: the scripts don't run yet when Android tells of it.
 */
module.exports = (config) =>
  withMainActivity(config, (android) => {
    const add = (tag, anchor, newSrc) => {
      const src = android.modResults.contents;
      const options = { tag, src, newSrc, anchor, offset: 0, comment: '//' };
      android.modResults.contents = CodeGenerator.mergeContents(options).contents;
    };
    add('fresh-start', /super\.onCreate\(null\)/, FORGET_FORMER_START);
    add('new-link', /override fun onCreate\(/, TAKE_NEW_LINK);
    return android;
  });
