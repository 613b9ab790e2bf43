/*
 * Mails the staff about a message in a support chat.
 */
import { serve } from '../_shared/serve.ts';
import { mailAbout } from '../_shared/staff-mails.ts';

serve(({ caller, body: { message_id } }) => mailAbout('chat', message_id, caller));
