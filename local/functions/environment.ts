import { type Backend, PUBLISHABLE_KEY } from '../backend';

/**
 * What an edge function finds in its environment: the hosted service's own names, the settings of this process,
 * and for outside services without a setting the stand-ins of this machine. These take, with the key as bearer:
 *
 * - MAIL_URL: `{from, to: [address], subject, text, html?}` → `{id}`. The mail shows on the mailbox page.
 * - PUSH_URL: `[{to: token, title, body, data, badge}]` → `{data: [{status: 'ok', id}]}`, in order.
 * - READER_URL: the bytes of a photo → `{lines: [{text, frame: {left, top, width, height}}]}`, frames as
 *   fractions of the picture.
 *
 * Without a stand-in, and off until it is set:
 *
 * - MODEL_URL: a chat interface that takes pictures, asked for MODEL_NAME. It looks again at receipts that don't add up
 *   and at payments without a name.
 */
export function environmentOf({ settings, secrets, origin }: Backend): Record<string, string | undefined> {
  const standIns = `${origin}/local`;
  const service = (name: string, page: string) =>
    settings[`${name}_URL`]
      ? {}
      : { [`${name}_URL`]: `${standIns}/${page}`, [`${name}_KEY`]: secrets.secretKey };
  return {
    MAIL_FROM: 'Hovi <no-reply@hovi.local>',
    STAFF_MAIL: 'team@hovi.local',
    WEB_ORIGIN: settings.EXPO_PUBLIC_WEB_ORIGIN || origin,
    ...settings,
    ...service('MAIL', 'mails'),
    ...service('PUSH', 'pushes'),
    ...service('READER', 'reader'),
    SUPABASE_URL: origin,
    SUPABASE_PUBLISHABLE_KEYS: JSON.stringify({ default: PUBLISHABLE_KEY }),
    SUPABASE_SECRET_KEYS: JSON.stringify({ default: secrets.secretKey }),
  };
}
