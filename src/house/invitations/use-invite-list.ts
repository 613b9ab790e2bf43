import { useRef, useState } from 'react';
import { isEmailAddress } from '@/core/invitations/email-address';
import { checkInvitee, type InviteResult, sendHouseInvites } from '@/core/invitations/group-invitations';
import { failureWords } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { showToast } from '@/ui/toasts';

/** Somebody to be invited. */
export type ListedInvitee = {
  name: string;
  /** Trimmed and in lower case; nobody is listed twice. */
  email: string;
  /** They have an open invitation, which goes out again. */
  resend: boolean;
};

/** The list of people to invite, and the fields in which the next one is typed. */
export function useInviteList(houseId: string, onSent: (results: InviteResult[]) => void) {
  const { refreshHouse } = useSession();
  const [list, setList] = useState<readonly ListedInvitee[]>([]);
  const [name, setName] = useState('');
  const [address, setAddress] = useState('');
  const addressNow = useRef(address);
  const [error, setError] = useState('');
  const [checking, setChecking] = useState(false);
  const [sending, setSending] = useState(false);

  /** Answers what speaks against the address, or nothing once it is listed. */
  async function refusalOf(email: string): Promise<string> {
    if (!isEmailAddress(email)) return 'Enter a valid email address.';
    if (list.some((listed) => listed.email === email)) return 'That email is already on the list.';
    setChecking(true);
    try {
      const { isSelf, inThisHouse, alreadyInvited } = await checkInvitee(houseId, email);
      if (isSelf) return "That's your own email address — you're already here.";
      if (inThisHouse) return 'They are already in this house.';
      setList((others) => [...others, { name: name.trim(), email, resend: alreadyInvited }]);
      // The next person may have been typed meanwhile.
      setName((present) => (present === name ? '' : present));
      setAddress((present) => (present === address ? '' : present));
      return '';
    } catch (thrown) {
      return failureWords(thrown, 'Could not check that address. Try again.');
    } finally {
      setChecking(false);
    }
  }

  async function send(): Promise<void> {
    if (sending) return;
    if (!list.length) return setError('Add at least one housemate to the list.');
    setSending(true);
    try {
      const results = await sendHouseInvites(
        houseId,
        list.map(({ name, email }) => ({ name, email })),
      );
      await refreshHouse();
      if (results.length) onSent(results.map(asSent));
    } catch (thrown) {
      showToast(failureWords(thrown, 'Could not send those invites.'));
    }
    setSending(false);
  }

  /** Somebody new who has been mailed before was so by a try whose answer got lost. */
  const asSent = (result: InviteResult): InviteResult => {
    const isNew = !list.find(({ email }) => email === result.email)?.resend;
    return isNew && result.sent && !result.emailError ? { ...result, emailed: true } : result;
  };

  return {
    list,
    name,
    address,
    error,
    checking,
    sending,
    setName,
    setAddress(text: string): void {
      addressNow.current = text;
      setAddress(text);
      setError('');
    },
    /** Answers whether the address was refused. */
    async add(): Promise<boolean> {
      if (checking) return false;
      const refusal = await refusalOf(address.trim().toLowerCase());
      if (addressNow.current === address) setError(refusal);
      return refusal !== '';
    },
    remove: (email: string) => setList((others) => others.filter((listed) => listed.email !== email)),
    send,
  };
}
