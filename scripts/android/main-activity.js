// A link or a notification opens the app also when Android has ended it in the background.
const { CodeGenerator, withMainActivity } = require('expo/config-plugins');

/**
 * In Kotlin, the infix and binds more tightly than !=, so the flag is picked out first and then
 * compared with 0. The new intent carries no data, so no old link is left in it.
 */
const RESTART = `    // Android begins anew with what opened the app at first, perhaps a link of last week.
    val fromHistory = android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY
    if (savedInstanceState != null || intent.flags and fromHistory != 0) {
      intent = android.content.Intent(android.content.Intent.ACTION_MAIN)
    }`;
const OPENING = `  /** What opens the app now comes a moment later. */
  override fun onNewIntent(intent: android.content.Intent) {
    // React Native looks for a link only in the activity's own intent. A press on the app's icon brings none.
    if (intent.data != null) setIntent(intent)
    // Expo leaves a notification out while a page is starting. One that comes twice is taken once.
    expo.modules.notifications.service.delegates.ExpoNotificationLifecycleListener().onNewIntent(intent)
    super.onNewIntent(intent)
  }`;

/**
 * An offset of 0 puts a block above the anchor's line, 1 below it. The intent must be exchanged
 * before super.onCreate runs, while the new method has to stand inside the class.
 */
const STEPS = [
  { newSrc: RESTART, tag: 'hovi-restart', anchor: /super\.onCreate/, offset: 0, comment: '    //' },
  { newSrc: OPENING, tag: 'hovi-opening', anchor: /class MainActivity/, offset: 1, comment: '  //' },
];

module.exports = (config) =>
  withMainActivity(config, (change) => {
    // Each step reads the contents anew, because it builds on what the step before has written;
    // otherwise the second would drop the first one's block.
    for (const step of STEPS) {
      const { contents: src } = change.modResults;
      change.modResults.contents = CodeGenerator.mergeContents({ src, ...step }).contents;
    }
    return change;
  });
