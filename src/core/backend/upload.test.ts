import { createSessionFetch, LONGEST_UPLOAD_MS } from './session-fetch';
import { upload } from './upload';

test('a photo is sent for as long as it moves, and given up once nothing of it does', async () => {
  jest.useFakeTimers();
  const request = {
    upload: { onprogress: () => {} },
    open: jest.fn(),
    setRequestHeader: jest.fn(),
    send: jest.fn(),
    abort: jest.fn(),
  };
  Object.assign(globalThis, { XMLHttpRequest: jest.fn(() => request) });
  const fetch = createSessionFetch({ send: upload, renew: async () => null, onRefusal: () => {} });
  const path = 'https://hovi.example/storage/v1/object/receipts/1.jpg';
  const sent = expect(
    fetch(path, { method: 'POST', headers: { Authorization: 'Bearer token' }, body: new ArrayBuffer(9) }),
  ).rejects.toThrow('Network request timed out');
  expect(request.setRequestHeader).toHaveBeenCalledWith('authorization', 'Bearer token');
  for (let times = 0; times < 3; times += 1) {
    jest.advanceTimersByTime(LONGEST_UPLOAD_MS - 1);
    request.upload.onprogress();
  }
  expect(request.abort).not.toHaveBeenCalled();
  jest.advanceTimersByTime(LONGEST_UPLOAD_MS);
  await sent;
  expect(request.abort).toHaveBeenCalled();
  jest.useRealTimers();
});
