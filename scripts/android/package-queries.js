// Android tells an app only of those other apps that its manifest names.
const { withAndroidManifest } = require('expo/config-plugins');

const PACKAGES = ['com.whatsapp'];

module.exports = (config) =>
  withAndroidManifest(config, (change) => {
    const { manifest } = change.modResults;
    manifest.queries = [
      ...(manifest.queries ?? []),
      { package: PACKAGES.map((name) => ({ $: { 'android:name': name } })) },
    ];
    return change;
  });
