// Android tells an app only of those other apps that its manifest names.
const { withAndroidManifest } = require('expo/config-plugins');

const WHATSAPP = { $: { 'android:name': 'com.whatsapp' } };
/** Whichever app takes text messages. */
const MESSAGES = {
  action: [{ $: { 'android:name': 'android.intent.action.SENDTO' } }],
  data: [{ $: { 'android:scheme': 'smsto' } }],
};

module.exports = (config) =>
  withAndroidManifest(config, (change) => {
    const { manifest } = change.modResults;
    // The build takes one such element alone. What an earlier run has put there stays as it is.
    const [named = {}] = manifest.queries ?? [];
    if (!named.package) {
      manifest.queries = [{ ...named, package: [WHATSAPP], intent: [...(named.intent ?? []), MESSAGES] }];
    }
    return change;
  });
