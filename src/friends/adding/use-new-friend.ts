import { router } from 'expo-router';
import { useState } from 'react';
import { useAnswer } from '@/core/data/use-answer';
import { friendAddErrorMessage } from '@/core/invitations/friend-codes';
import type { FoundProfile } from '@/core/people/profiles';
import { squarePhotoBase64 } from '@/core/photos/encode';
import { uploadPersonalPhoto } from '@/core/photos/personal-photos';
import { NOTHING_CHANGED } from '@/core/problems';
import { useActiveMembers } from '@/core/session/session-provider';
import { firstNameOf } from '@/money/person-labels';
import { openPhoto } from '@/platform/photo-picker';
import { showProblem } from '@/shell/alerts';
import { useInFront, useLeave } from '@/shell/navigation/leave';
import { fetchLedgerInvites, fetchMyFriends } from '../ledger/ledger-data';
import { addFriendByAccount, createFriend } from '../ledger/ledger-friends';

/** An account by its name, or by its username where it has none. */
export const accountName = ({ name, username }: Pick<FoundProfile, 'name' | 'username'>) =>
  name?.trim() || `@${username}`;

const openLedger = (id: string) => router.replace({ pathname: '/friend/[id]', params: { id } });

/** Somebody about to join the user's ledger, by name or as an account. */
export function useNewFriend(userId: string) {
  const leave = useLeave('/friends');
  const inFront = useInFront();
  const [name, setName] = useState('');
  const [note, setNote] = useState('');
  const [account, setAccount] = useState<FoundProfile | null>(null);
  const [photo, setPhoto] = useState<{ uri: string; path: string } | null>(null);
  const [photoBusy, setPhotoBusy] = useState(false);
  const [saving, setSaving] = useState(false);
  const known = useKnownPeople(userId);
  const members = useActiveMembers();

  const typed = name.trim();
  const searches = !account && typed.startsWith('@');
  const shared = account && known.friends.find(({ linked_user_id }) => linked_user_id === account.id);
  const joinsAtOnce =
    account && (members.some(({ user_id }) => user_id === account.id) || known.inviters.has(account.id));

  async function saveName(): Promise<void> {
    setSaving(true);
    try {
      await createFriend({ ownerId: userId, name: typed, note, avatarPath: photo?.path });
      leave();
    } catch (error) {
      showProblem({
        title: `Couldn’t add ${typed}`,
        ghost: 'person',
        error,
        nothingChanged: true,
        retry: () => void saveName(),
      });
    }
    setSaving(false);
  }

  async function saveAccount(chosen: FoundProfile): Promise<void> {
    setSaving(true);
    try {
      const { friend_id } = await addFriendByAccount({
        userId: chosen.id,
        note,
        name: chosen.name,
        username: chosen.username,
        avatarPath: photo?.path,
      });
      if (inFront()) openLedger(friend_id);
    } catch (error) {
      showProblem({
        title: `Couldn’t add ${firstNameOf(accountName(chosen))}`,
        ghost: 'person',
        plain: friendAddErrorMessage(error),
        error,
        nothingChanged: NOTHING_CHANGED,
        retry: () => void saveAccount(chosen),
      });
    }
    setSaving(false);
  }

  async function pickPhoto(): Promise<void> {
    if (photoBusy) return;
    setPhotoBusy(true);
    try {
      const picked = await openPhoto('library');
      if (picked) {
        const path = await uploadPersonalPhoto(userId, await squarePhotoBase64(picked));
        setPhoto({ uri: picked.uri, path });
      }
    } catch (error) {
      showProblem({
        title: 'Couldn’t add that photo',
        ghost: 'person',
        error,
        retry: () => void pickPhoto(),
      });
    }
    setPhotoBusy(false);
  }

  return {
    name,
    setName,
    note,
    setNote,
    account,
    choose: (chosen: FoundProfile | null) => {
      setAccount(chosen);
      setName('');
    },
    /** What is typed is a username to look for. */
    searches,
    photo,
    photoBusy,
    pickPhoto: () => void pickPhoto(),
    saving,
    canSave: account !== null || (typed !== '' && !searches),
    saveLabel: shared ? 'Open' : !account || joinsAtOnce ? 'Add' : 'Invite',
    save(): void {
      if (saving) return;
      if (shared) openLedger(shared.id);
      else if (account) void saveAccount(account);
      else if (typed && !searches) void saveName();
    },
  };
}

/** Whom the user has in the ledger, and who has asked to share one. */
function useKnownPeople(userId: string) {
  // Without them an account is invited anew, which does no harm.
  const [friends, invites] = useAnswer(userId, () =>
    Promise.all([fetchMyFriends(userId), fetchLedgerInvites()]),
  ) ?? [[], []];
  return { friends, inviters: new Set(invites.map(({ from_user }) => from_user)) };
}
