import { createSignal } from '@/platform/signal';

const moved = createSignal();

/** `fetch` for a photo: that one doesn't tell whether a slow network carries what is being sent. */
export const upload: typeof fetch = (input, { method = 'POST', headers, body, signal } = {}) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, String(input));
    new Headers(headers).forEach((value, name) => {
      request.setRequestHeader(name, value);
    });
    request.upload.onprogress = () => moved.raise();
    request.onload = () => {
      moved.raise();
      const type = request.getResponseHeader('Content-Type') ?? '';
      resolve(
        new Response(request.responseText, { status: request.status, headers: { 'Content-Type': type } }),
      );
    };
    request.onloadend = () => reject(new TypeError('Network request failed'));
    signal?.addEventListener('abort', () => request.abort());
    request.send(body as ArrayBuffer);
  });

/** Takes a step after so long without an answer, in which no photo has moved either. Answers how to prevent it. */
export function afterSilence(ms: number, step: () => void): () => void {
  let timer = setTimeout(step, ms);
  const stopListening = moved.listen(() => {
    clearTimeout(timer);
    timer = setTimeout(step, ms);
  });
  return () => {
    clearTimeout(timer);
    stopListening();
  };
}
