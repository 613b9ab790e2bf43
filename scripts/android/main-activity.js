// A link or a notification opens the app also when Android has ended it in the background.
const { withMainActivity } = require('expo/config-plugins');

const START = '    super.onCreate(null)\n  }\n';
const RESTART = `    // Android begins anew with what opened the app at first, perhaps a link of last week.
    val fromHistory = android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY
    if (savedInstanceState != null || intent.flags and fromHistory != 0) {
      intent = android.content.Intent(android.content.Intent.ACTION_MAIN)
    }
`;
const OPENING = `
  /** What opens the app now comes a moment later. */
  override fun onNewIntent(intent: android.content.Intent) {
    // React Native looks for a link only in the activity's own intent.
    setIntent(intent)
    // Expo leaves a notification out while a page is starting. One that comes twice is taken once.
    expo.modules.notifications.service.delegates.ExpoNotificationLifecycleListener().onNewIntent(intent)
    super.onNewIntent(intent)
  }
`;

module.exports = (config) =>
  withMainActivity(config, (change) => {
    const { modResults } = change;
    if (!modResults.contents.includes(START)) throw new Error('The template has no place for these steps.');
    if (!modResults.contents.includes(OPENING)) {
      modResults.contents = modResults.contents.replace(START, RESTART + START + OPENING);
    }
    return change;
  });
