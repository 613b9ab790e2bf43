import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { AppState } from 'react-native';
import { settings } from '@/core/settings';
import type { Database } from '@/database';
import { keychain } from '@/platform/keychain';
import { plainStore } from '@/platform/plain-store';
import { internalsOf } from './client-internals';
import { rilvaFetch } from './fetch';
import { noteRefusal } from './refusals';
import { createSessionFetch } from './session-fetch';
import { createSecureSessionStorage } from './session-storage';
import { boundSessionWait, renewedToken } from './session-wait';

/** Where the phone keeps the signed-in session; the key is the client kit's own. */
export const sessionStore = createSecureSessionStorage({ secure: keychain, legacy: plainStore });
export const SESSION_KEY = `sb-${new URL(settings.backendUrl).hostname.split('.')[0]}-auth-token`;

/** The one way to the backend: tables, functions, files, live channels and the signed-in session. */
export const supabase: SupabaseClient<Database> = createClient<Database>(
  settings.backendUrl,
  settings.backendKey,
  {
    auth: {
      storage: sessionStore,
      storageKey: SESSION_KEY,
      autoRefreshToken: true,
      persistSession: true,
      detectSessionInUrl: false,
    },
    global: {
      fetch: createSessionFetch({
        send: rilvaFetch,
        renew: (refused) => renewedToken(supabase, refused),
        onRefusal: noteRefusal,
      }),
    },
  },
);
boundSessionWait(supabase);

// A read that finds no network fails at once: the screen then shows what it has, with a way to try again. The
// client would try three times more first, for seven seconds.
internalsOf(supabase).rest.retry = false;

// Tokens are refreshed only while somebody looks at the app.
AppState.addEventListener('change', (state) => {
  if (state === 'active') supabase.auth.startAutoRefresh();
  else supabase.auth.stopAutoRefresh();
});
