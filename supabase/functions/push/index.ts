// The phone's call only says "deliver now": what there is to tell, and to whom, the database knows.
import { isNotifyEvent } from '../../../src/core/push-events/events.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';
import { tell } from '../_shared/tell.ts';
import { isId } from '../_shared/values.ts';

serve(async ({ caller, body: { event, id, drain } }) => {
  if (drain === true) await tell('waiting', caller);
  else if (isNotifyEvent(event) && isId(id)) await tell({ event, id }, caller);
  else throw new Refusal(400, 'There is no such event.');
  return { ok: true };
});
