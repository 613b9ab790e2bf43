/*
 * Shows an account chooser and turns the choice into an id token, handed back in the fragment of
 * the app's address. A GET shows the forms; a POST with a usable name and email redirects, and any
 * other POST shows the forms again with a message. The return address and the nonce travel as
 * hidden fields, since nothing is stored between the two requests. Token and chooser derive a
 * person's picture from the email in the same way, so both show the same face.
 */
import { crc32 } from 'node:zlib';
import { issueIdToken } from '../auth/id-token';
import type { Backend } from '../backend';
import type { Answer, Call } from '../http';
import { type Html, html, page } from './html';

const MOST_PEOPLE = 30;
/**
 * Asks for one `@`, no blanks, and a dot with text on both sides after the `@`; `ada@home` fails.
 */
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

type Person = { name: string; email: string };

/**
 * Stands in for the Google account chooser: `?redirect_to=<address of the app>&nonce=<hashed nonce>` comes back
 * there with `#id_token=…`, or with `#error=access_denied`.
 */
export async function signInPage(
  backend: Backend,
  call: Call,
  mayReceive: (address: string) => boolean,
): Promise<Answer> {
  // The posted form uses the same field names as the query, so the code below reads both alike.
  const input = call.method === 'POST' ? new URLSearchParams(call.body.toString()) : call.query;
  const target = input.get('redirect_to') ?? '';
  const nonce = input.get('nonce') ?? '';
  // This comes before any redirect is built, because the target receives the token. A missing
  // `redirect_to` is an empty string here, which the check in `createPages` refuses.
  if (!mayReceive(target)) {
    const text = html`<h1>This address can’t sign in here</h1><p class="quiet">The sign-in page of this machine hands
      accounts only to the app on this machine.</p>`;
    return page('Sign in', text, 400);
  }
  // A fragment already in the target is cut off, so that the result is the only one. Status 303
  // makes the browser go on with a GET instead of posting the form again to the app.
  const back = (result: Record<string, string>): Answer => ({
    status: 303,
    headers: {
      location: `${target.split('#')[0]}#${new URLSearchParams(result)}`,
      'cache-control': 'no-store',
    },
  });
  // The trimmed values also refill the form when a POST is turned down.
  const typed = { name: input.get('name')?.trim() ?? '', email: input.get('email')?.trim() ?? '' };
  if (call.method === 'POST') {
    if (isPerson(typed)) return back({ id_token: idTokenFor(backend, call, typed, nonce) });
  }
  const people = await knownPeople(backend);
  const hidden = html`<input type="hidden" name="redirect_to" value="${target}">
    <input type="hidden" name="nonce" value="${nonce}">`;
  const content = html`
    <div class="mark" aria-hidden="true">H</div>
    <h1>${people.length ? 'Choose an account' : 'Who are you?'}</h1>
    <p class="quiet">to continue to Hovi on this machine</p>
    ${
      people.length > 0 &&
      html`<div class="card" role="group" aria-label="Accounts">${people.map((person) => choice(person, hidden))}</div>
      <h2>Use another account</h2>`
    }
    <form method="post" action="sign-in" class="card padded">
      ${hidden}
      ${call.method === 'POST' && html`<p class="problem" role="alert">Enter a name and a complete email address.</p>`}
      <label>Name<input name="name" value="${typed.name}" autocomplete="name" required maxlength="60"></label>
      <label>Email<input name="email" value="${typed.email}" type="email" autocomplete="email" required></label>
      <button class="go">Continue</button>
    </form>
    <a class="back quiet" href="${back({ error: 'access_denied' }).headers!.location}">Cancel</a>`;
  // A valid POST has returned above, so one that gets here had unusable input.
  return page('Choose an account', content, call.method === 'POST' ? 400 : 200);
}

/**
 * Blanks are trimmed for the test alone and stay in the values; `signInPage` trims its input
 * beforehand.
 */
export function isPerson(input: Record<string, unknown>): input is Person & Record<string, unknown> {
  const { name, email } = input;
  return (
    typeof name === 'string' && name.trim() !== '' && typeof email === 'string' && EMAIL.test(email.trim())
  );
}

/** An id token as Google would give it to the app, photo included. */
export function idTokenFor({ secrets }: Backend, { origin }: Call, { name, email }: Person, nonce?: string) {
  // The token is read away from this page, so its picture needs a full address; the chooser
  // manages with the relative path.
  return issueIdToken({ name, email, picture: `${origin}/local/${photoOf(email)}` }, secrets.jwt, nonce);
}

/**
 * Trimming and lower case give one person the same picture however the email was typed.
 */
const photoOf = (email: string) => `photos/${crc32(email.trim().toLowerCase())}.png`;

/**
 * Each person gets a form of their own. The pressed button sends the email as its value, and the
 * name goes along as a hidden field.
 */
function choice({ name, email }: Person, hidden: Html): Html {
  return html`<form method="post" action="sign-in">${hidden}
    <input type="hidden" name="name" value="${name}">
    <button class="person" name="email" value="${email}">
      <img src="${photoOf(email)}" alt="" width="42" height="42">
      <span><b>${name}</b><span class="quiet small">${email}</span></span>
    </button></form>`;
}

/** Accounts that exist, the oldest first: those of the sample household, where there is one. */
async function knownPeople({ db }: Backend): Promise<Person[]> {
  const { rows } = await db.query<Person>(
    `select identity_data ->> 'name' as name, identity_data ->> 'email' as email
     from auth.identities where provider = 'google' order by created_at, provider_id limit $1`,
    [MOST_PEOPLE],
  );
  return rows;
}
