// Android goes on using a connection that the network has swallowed, and then nothing is answered any more.
const { withMainApplication } = require('expo/config-plugins');

/**
 * The line break belongs to the match, so that CLIENT begins on a line of its own right behind the
 * call.
 */
const START = 'super.onCreate()\n';
const CLIENT = `    com.facebook.react.modules.network.OkHttpClientProvider.setOkHttpClientFactory {
      com.facebook.react.modules.network.OkHttpClientProvider.createClientBuilder()
        // A request that is taken back takes its connection along. Over HTTP/2 all requests share one, which stays.
        .protocols(listOf(okhttp3.Protocol.HTTP_1_1))
        // Networks drop what has been idle for some minutes, and tell nobody.
        .connectionPool(okhttp3.ConnectionPool(5, 1, java.util.concurrent.TimeUnit.MINUTES))
        // Nobody takes back a picture.
        .readTimeout(2, java.util.concurrent.TimeUnit.MINUTES)
        .build()
    }
    // How long a live channel waits to be let in. Once open, it may be silent.
    com.facebook.react.modules.websocket.WebSocketModule.setCustomClientBuilder {
      it.readTimeout(20, java.util.concurrent.TimeUnit.SECONDS)
    }
`;

module.exports = (config) =>
  withMainApplication(config, (change) => {
    const { modResults } = change;
    // Without START, replace would change nothing and say nothing, and the app would be built
    // without this client.
    if (!modResults.contents.includes(START))
      throw new Error('The template has no place for the network client.');
    // The whole block is the mark of an earlier run, so a second run over the same contents adds
    // nothing.
    if (!modResults.contents.includes(CLIENT)) {
      // In its second argument replace reads dollar signs as patterns; CLIENT holds none and must
      // stay that way.
      modResults.contents = modResults.contents.replace(START, START + CLIENT);
    }
    return change;
  });
