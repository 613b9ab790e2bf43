import { useState } from 'react';
import type { InviteResult } from '@/core/invitations/group-invitations';
import { useSession } from '@/core/session/session-provider';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { InviteEditor } from './invite-editor';
import { InviteResults } from './invite-results';

const close = () => goBackOr('/');

/** Invites people into the house by e-mail. */
export function AddHousemates() {
  const { house } = useSession();
  const [results, setResults] = useState<InviteResult[] | null>(null);
  if (!house) return <NotFoundSheet title="Add housemates" />;
  if (results) return <InviteResults results={results} onMore={() => setResults(null)} onClose={close} />;
  return <InviteEditor houseId={house.id} onSent={setResults} onClose={close} />;
}
