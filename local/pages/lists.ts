/*
 * Turns kept mails and pushes into HTML pages, a card for each row in the order given, or one
 * sentence when the list is empty. Reading and filtering are done before: the functions here get
 * finished rows and touch no database.
 */
import type { Answer } from '../http';
import { type Html, html, page } from './html';
import type { KeptMail, KeptPush } from './outbox';

export function mailboxPage(mails: KeptMail[]): Answer {
  const content = html`
    <h1>Mailbox</h1>
    <p class="quiet">Every mail that Hovi sent on this machine. None of them left it.</p>
    ${mails.length ? mails.map(mailCard) : html`<p class="card padded">No mail yet.</p>`}`;
  return page('Mailbox', content);
}

/**
 * A null or empty `html` falls back to the plain text. The frame's sandbox lacks `allow-scripts`,
 * so scripts in a mail do not run, while the popup permissions together with the `base` tag let
 * its links open in a new tab instead of inside the small frame.
 */
function mailCard(mail: KeptMail): Html {
  return html`<article class="card padded">
    <b>${mail.subject}</b>
    <p class="quiet small">To ${mail.to.join(', ')} · ${time(mail.sent_at)}</p>
    ${
      mail.html
        ? html`<iframe title="${mail.subject}" sandbox="allow-popups allow-popups-to-escape-sandbox" srcdoc="${`<base target="_blank">${mail.html}`}"></iframe>`
        : html`<pre>${linked(mail.text)}</pre>`
    }
  </article>`;
}

export function pushesPage(pushes: KeptPush[]): Answer {
  const content = html`
    <h1>Pushes</h1>
    <p class="quiet">What phones would have shown. The app keeps the same news in its inbox.</p>
    ${
      pushes.length
        ? pushes.map(
            (push) => html`<article class="card padded">
              <b>${push.title}</b>
              <p>${push.body}</p>
              <p class="quiet small">To phone ${push.to} · ${time(push.sent_at)}</p>
            </article>`,
          )
        : html`<p class="card padded">No push yet. Browsers get none.</p>`
    }`;
  return page('Pushes', content);
}

/**
 * No time zone is given, so the times are those of the machine that renders the page.
 */
const time = (moment: string | Date) =>
  new Date(moment).toLocaleString('en-AU', { dateStyle: 'medium', timeStyle: 'short' });

/** A mail's text with its web addresses as links. */
const linked = (text: string) =>
  text
    .split(/(https?:\/\/[^\s<>"]+[^\s<>".,)])/)
    .map((part, index) => (index % 2 ? html`<a href="${part}">${part}</a>` : part));
