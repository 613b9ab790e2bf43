// What the Android app sets up before its first page.
const { CodeGenerator, withMainApplication } = require('expo/config-plugins');

/**
 * Kotlin for the body of onCreate, with full class names so that the file needs no new imports.
 * Its numbers hang together: over HTTP/1.1 a connection carries one request at a time, so 12
 * requests to a host need 12 connections, and the pool may keep as many when they fall idle. Its
 * 15 seconds must stay below the 20 after which a request is given up: a connection idle since
 * that request began is then already gone.
 */
const STEPS = `    // On a phone in dark mode, Expo tells Android that the app is light when its lower bar has already become dark.
    androidx.appcompat.app.AppCompatDelegate.setDefaultNightMode(
      androidx.appcompat.app.AppCompatDelegate.MODE_NIGHT_NO
    )
    // Android would go on using a connection that the network has swallowed, and nothing would be answered any more.
    com.facebook.react.modules.network.OkHttpClientProvider.setOkHttpClientFactory {
      com.facebook.react.modules.network.OkHttpClientProvider.createClientBuilder()
        // A request that is taken back takes its connection along. Over HTTP/2 all requests share one, which stays, or
        // which pings would end also under a photo that a weak network takes long to carry.
        .protocols(listOf(okhttp3.Protocol.HTTP_1_1))
        // Home alone asks for more than twenty things at once. Five at a time would take twice as long.
        .dispatcher(okhttp3.Dispatcher().apply { maxRequestsPerHost = 12 })
        // When a request is given up after 20 seconds, no other connection from before is left for the next try.
        .connectionPool(okhttp3.ConnectionPool(12, 15, java.util.concurrent.TimeUnit.SECONDS))
        // Nobody takes back a picture.
        .readTimeout(2, java.util.concurrent.TimeUnit.MINUTES)
        .build()
    }
    // How long a live channel waits to be let in. Once open, it may be silent.
    com.facebook.react.modules.websocket.WebSocketModule.setCustomClientBuilder {
      it.readTimeout(20, java.util.concurrent.TimeUnit.SECONDS)
    }`;

module.exports = (config) =>
  withMainApplication(config, (change) => {
    const { contents: src } = change.modResults;
    // An offset of 1 puts the block below the line of super.onCreate(). The tag names the block in
    // the comments around it, by which a later run finds it again, so it must differ from the tags
    // of other blocks in the same file.
    const place = { tag: 'hovi-start', anchor: /super\.onCreate\(\)/, offset: 1, comment: '    //' };
    change.modResults.contents = CodeGenerator.mergeContents({ src, newSrc: STEPS, ...place }).contents;
    return change;
  });
