/*
 * Loads the user's PayID into a form and saves, replaces or removes it. What is typed is kept
 * apart from what is stored, and the two are compared to decide whether there is anything to save.
 * Saving and removing share one path, which reports the change, shows a toast and closes the
 * screen, or leaves it open with a banner to try again. Undoing a removal runs outside the form,
 * because the form has closed by then.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { dataChanged } from '@/core/data/data-changed';
import { useFocusData } from '@/core/data/use-focus-data';
import { type BannerProblem, bannerProblem, failureWords } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { useLeave } from '@/shell/navigation/leave';
import { Button, colors, Input, PAGE_PAD, Row, radius, SheetScroll, SheetTop, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { SkeletonLine } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import { showToast } from '@/ui/toasts';
import { fetchMyPayId, saveMyPayId } from './payid-data';
import { cleanPayId, PAYID_MAX, payIdProblem } from './payid-rules';

/** Where the user says how they are paid by bank transfer. */
export function PayIdScreen() {
  const { session } = useSession();
  // Without a session nothing is drawn; the form is a component of its own, so its hooks always
  // have a user id.
  return session && <PayIdForm userId={session.user.id} />;
}

/**
 * The word also goes into the failure message, as in "Couldn’t save your PayID."
 */
type Write = 'save' | 'remove';

function PayIdForm({ userId }: { userId: string }) {
  const close = useLeave('/');
  // The object tells "no PayID" from "not loaded".
  const loader = useFocusData(async () => ({ payId: await fetchMyPayId(userId) }), [userId]);
  const stored = loader.data?.payId ?? null;
  // Null until the user types. An emptied field is '' and not null, so the stored PayID does not
  // jump back into it.
  const [typed, setTyped] = useState<string | null>(null);
  const value = typed ?? stored ?? '';
  const problem = payIdProblem(value);
  const { writing, failure, write } = useWrites(userId, stored);

  const payId = cleanPayId(value);
  // Until the load has worked, a missing PayID can't be told from an unknown one, so saving waits
  // for it. Both sides are compared without outer spaces, so adding one changes nothing. An empty
  // text is refused here because `saveMyPayId` would take it as a removal.
  const canSave =
    loader.data !== null && payId !== '' && payId !== (stored ?? '') && problem === null && writing === null;
  // The keyboard's done key calls this too, past the disabled button, so the check is repeated
  // here.
  const save = () => canSave && void write('save', payId);

  // A failed write takes the banner before a failed load. The field gets the focus by itself when
  // the load has shown that no PayID is stored.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title="PayID" onClose={close} />
      <SheetScroll
        contentContainerStyle={{ gap: space[4], paddingHorizontal: PAGE_PAD, paddingBottom: space[7] }}
      >
        {failure ? (
          <RetryBanner message={failure.message} onRetry={failure.retry} />
        ) : (
          loader.error &&
          !loader.data && <RetryBanner message="Couldn’t load your PayID." onRetry={loader.refresh} />
        )}
        <Badge />
        {loader.loading ? (
          <SkeletonLine width={200} />
        ) : (
          <Input
            label="PayID"
            placeholder="Mobile, email, ABN or Organisation ID"
            value={value}
            onChangeText={setTyped}
            error={problem ?? undefined}
            // One more than is allowed, so that a longer one is not cut in silence.
            maxLength={PAYID_MAX + 1}
            autoFocus={loader.data !== null && !stored}
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="off"
            returnKeyType="done"
            onSubmitEditing={save}
            containerStyle={{ marginBottom: 0 }}
          />
        )}
        <Text variant="caption" color={colors.textFaint} style={{ textAlign: 'center' }}>
          Only people in your houses and trips see this, on settle up.
        </Text>
        <Button title="Save" disabled={!canSave} loading={writing === 'save'} onPress={save} />
        {stored && <RemoveLink writing={writing} onPress={() => void write('remove', '')} />}
      </SheetScroll>
    </View>
  );
}

/** Saves and removes, one at a time; each closes the screen when it has worked. */
function useWrites(userId: string, stored: string | null) {
  const close = useLeave('/');
  const [writing, setWriting] = useState<Write | null>(null);
  const [failure, setFailure] = useState<BannerProblem | null>(null);

  async function write(kind: Write, text: string): Promise<void> {
    if (writing) return;
    setWriting(kind);
    setFailure(null);
    try {
      await saveMyPayId(userId, text);
      dataChanged();
      // The undo keeps the `stored` of this render, the value from before the removal.
      if (kind === 'save') showToast('PayID saved');
      else showToast('PayID removed', { label: 'Undo', onPress: () => void restore(userId, stored ?? '') });
      close();
    } catch (error) {
      // The retry calls the `write` of this same render, where `writing` was still null, so the
      // guard at its top lets it through with the same text.
      setFailure(bannerProblem(error, `Couldn’t ${kind} your PayID.`, () => void write(kind, text)));
    }
    setWriting(null);
  }

  return { writing, failure, write };
}

/**
 * Touches no state of the form, so it still works after the screen has closed; a failure can then
 * be told in a toast, not in the banner.
 */
async function restore(userId: string, payId: string): Promise<void> {
  try {
    await saveMyPayId(userId, payId);
    dataChanged();
  } catch (error) {
    showToast(failureWords(error, 'Couldn’t restore your PayID.'));
  }
}

const Badge = () => (
  <View
    aria-hidden
    style={{
      width: 56,
      height: 56,
      alignSelf: 'center',
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.full,
      backgroundColor: colors.accentWash,
    }}
  >
    <Icon name="cash-outline" size={28} color={colors.accentInk} />
  </View>
);

/**
 * Any write disables the link, but it shows itself as busy just for its own.
 */
const RemoveLink = ({ writing, onPress }: { writing: Write | null; onPress: () => void }) => (
  <Press
    label="Remove PayID"
    reach={12}
    busy={writing === 'remove'}
    disabled={writing !== null}
    onPress={onPress}
    style={{ alignSelf: 'flex-end', opacity: writing ? 0.5 : 1 }}
  >
    <Row style={{ gap: space[1] }}>
      <Icon name="trash-outline" size={16} color={colors.negative} />
      <Text color={colors.negative}>{writing === 'remove' ? 'Removing…' : 'Remove PayID'}</Text>
    </Row>
  </Press>
);
