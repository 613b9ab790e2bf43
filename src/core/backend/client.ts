import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { AppState } from 'react-native';
import { settings } from '@/core/settings';
import type { Database } from '@/database';
import { keychain } from '@/platform/keychain';
import { plainStore } from '@/platform/plain-store';
import { rilvaFetch } from './fetch';
import { noteRefusal } from './refusals';
import { createSessionFetch } from './session-fetch';
import { createSecureSessionStorage } from './session-storage';
import { boundSessionWait, renewedToken } from './session-wait';

/** The one way to the backend: tables, functions, files, live channels and the signed-in session. */
export const supabase: SupabaseClient<Database> = createClient<Database>(
  settings.backendUrl,
  settings.backendKey,
  {
    auth: {
      storage: createSecureSessionStorage({ secure: keychain, legacy: plainStore }),
      autoRefreshToken: true,
      persistSession: true,
      detectSessionInUrl: false,
    },
    global: {
      fetch: createSessionFetch({
        send: rilvaFetch,
        renew: (refused) => renewedToken(supabase.auth, refused),
        onRefusal: noteRefusal,
      }),
    },
  },
);
boundSessionWait(supabase.auth);

// A read that finds no network fails at once: the screen then shows what it has, with a way to try again. The
// client would try three times more first, for seven seconds. It has no setting for it.
(supabase as unknown as { rest: { retry: boolean } }).rest.retry = false;

// Tokens are refreshed only while somebody looks at the app.
AppState.addEventListener('change', (state) => {
  if (state === 'active') supabase.auth.startAutoRefresh();
  else supabase.auth.stopAutoRefresh();
});
