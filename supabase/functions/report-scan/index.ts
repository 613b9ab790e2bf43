/*
 * Mails the staff about the scan report whose id the phone sends.
 */
import { serve } from '../_shared/serve.ts';
import { mailAbout } from '../_shared/staff-mails.ts';

serve(({ caller, body: { reportId } }) => mailAbout('scan', reportId, caller));
