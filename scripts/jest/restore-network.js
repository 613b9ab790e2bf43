// Puts the network classes and `fetch` that the test environment kept in `nodeNetwork` back in
// place, sends uploads through plain `fetch`, and ends every WebSocket opened once the tests are
// over.
for (const [name, value] of Object.entries(globalThis.nodeNetwork)) {
  Object.defineProperty(globalThis, name, { value, configurable: true, writable: true });
}

// Node can't tell how far it has sent a file.
jest.mock('@/core/backend/upload', () => ({
  ...jest.requireActual('@/core/backend/upload'),
  upload: (...request) => fetch(...request),
}));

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
