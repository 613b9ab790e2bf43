import type { Backend } from '../backend';
import { type Answer, type Call, readObject, type Service } from '../http';
import { html, page } from './html';
import { mailboxPage, pushesPage } from './lists';
import { readMails, readPushes } from './outbox';
import { samplePlaces } from './places';
import { portrait } from './portrait';
import { idTokenFor, isPerson, signInPage } from './sign-in';
import { answerStandIn } from './stand-ins';

/**
 * `hostname` leaves out the port, so these hosts match on whatever port the app runs; it keeps the
 * brackets of an IPv6 address, so the entry needs them.
 */
const LOOPBACK = ['localhost', '127.0.0.1', '[::1]'];

/** Pages that stand in for what lies outside: the account chooser, people's mailboxes, their phones' pushes. */
export function createPages(backend: Backend): Service {
  /** Whether an address belongs to the app: on the phone, on this machine, on this server, or where the setting says. */
  const isAppAddress = (address: string, origin: string) => {
    // `new URL` throws on malformed text, hence the test first. An empty address or the origin
    // `null` ends up as null and is refused below.
    const url = URL.canParse(address) ? new URL(address) : null;
    if (url?.protocol === 'hovi:') return true;
    if (!url || !/^https?:$/.test(url.protocol)) return false;
    return (
      LOOPBACK.includes(url.hostname) ||
      url.origin === origin ||
      url.origin === backend.settings.EXPO_PUBLIC_WEB_ORIGIN
    );
  };

  return async (call): Promise<Answer> => {
    // Codes and id tokens lie open here: other websites in the same browser must not reach them.
    const { origin } = call.headers;
    // Browsers send no `origin` with an ordinary page visit, so a missing header passes.
    if (origin && !isAppAddress(origin, call.origin)) {
      return { status: 403, body: { message: 'Only the app on this machine may ask.' } };
    }
    if (call.method === 'POST') {
      const answer = await answerStandIn(backend, call);
      if (answer) return answer;
    }
    switch (`${call.method} ${call.path}`) {
      case 'GET sign-in':
      case 'POST sign-in':
        return signInPage(backend, call, (address) => isAppAddress(address, call.origin));
      case 'POST id-token': {
        const person = readObject(call.body) ?? {};
        if (!isPerson(person)) return { status: 400, body: { message: 'A name and an email are needed.' } };
        const nonce = typeof person.nonce === 'string' ? person.nonce : undefined;
        return { status: 200, body: { id_token: idTokenFor(backend, call, person, nonce) } };
      }
      case 'GET terms':
        return makerPage('Terms');
      case 'GET privacy':
        return makerPage('Privacy Policy');
      case 'GET maker':
        return makerPage('Orvik Studio');
      case 'GET mailbox': {
        const mails = await readMails(backend.db, call.query.get('to'));
        return wantsJson(call) ? { status: 200, body: mails } : mailboxPage(mails);
      }
      case 'GET pushes': {
        const pushes = await readPushes(backend.db, call.query.get('to'));
        return wantsJson(call) ? { status: 200, body: pushes } : pushesPage(pushes);
      }
    }
    const places = samplePlaces(call);
    if (places) return places;
    // Ten digits are enough for the largest CRC-32 value, 4294967295, which the sign-in code puts
    // into these paths.
    const photo = /^photos\/(\d{1,10})\.png$/.exec(call.path);
    if (photo) {
      const headers = { 'content-type': 'image/png', 'cache-control': 'public, max-age=31536000, immutable' };
      return { status: 200, headers, body: portrait(Number(photo[1])) };
    }
    return { status: 404, body: { message: 'There is no such page.' } };
  };
}

const makerPage = (title: string): Answer =>
  page(
    title,
    html`<h1>${title}</h1><p>This copy of Hovi runs on this machine and sends nothing anywhere else. The maker’s own
      page opens here as soon as the app is built with its address.</p>`,
  );

/** Tests ask for JSON, browsers for a page. */
const wantsJson = ({ headers }: Call) => !headers.accept?.includes('text/html');
