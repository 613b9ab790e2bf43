for (const [name, value] of Object.entries(globalThis.nodeNetwork)) {
  Object.defineProperty(globalThis, name, { value, configurable: true, writable: true });
}

const sockets = [];
globalThis.WebSocket = class extends require('ws') {
  constructor(...args) {
    super(...args);
    sockets.push(this);
  }
};
afterAll(() => {
  for (const socket of sockets) socket.terminate();
});
