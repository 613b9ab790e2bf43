/*
 * Mails the staff about a reported person, by the report's id.
 */
import { serve } from '../_shared/serve.ts';
import { mailAbout } from '../_shared/staff-mails.ts';

serve(({ caller, body: { id } }) => mailAbout('person', id, caller));
