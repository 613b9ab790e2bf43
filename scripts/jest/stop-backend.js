// Stops the backend in `globalThis.hoviBackend`, if one was started there.
module.exports = async () => {
  await globalThis.hoviBackend?.stop();
};
