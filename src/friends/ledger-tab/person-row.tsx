/*
 * Turns a friend and a signed balance into a row that opens the ledger with them. On screen the
 * colour tells who owes whom, and screen readers get the same in words from balanceWords.
 */
import { type Href, router } from 'expo-router';
import { View } from 'react-native';
import { isUnlinked } from '@/money/friend-ledger';
import { colors, ListRow, Money, PAGE_PAD, Text } from '@/ui';
import { balanceWords, type LedgerPerson, personInitials } from '../ledger/ledger-people';

type PersonRowProps = {
  person: LedgerPerson;
  username: string | null;
  photo: string | null;
  first: boolean;
};

/** A friend and what is owed; leads to the ledger with them. */
export function PersonRow({ person: { friend, cents }, username, photo, first }: PersonRowProps) {
  // A linked account takes precedence over the row's own id, for the avatar as well as the route:
  // with one the press opens the user page, without one the friend page.
  const { id, name, linked_user_id: account } = friend;
  return (
    <View style={{ paddingHorizontal: PAGE_PAD }}>
      <ListRow
        title={name}
        caption={username ? `@${username}` : undefined}
        avatar={{ id: account ?? id, name, imageUrl: photo, initials: personInitials(name), outline: true }}
        value={<Balance cents={cents} />}
        accessibilityLabel={isUnlinked(friend) ? `${name}, private ledger` : undefined}
        spokenValue={balanceWords(cents)}
        onPress={() => router.push((account ? `/user/${account}` : `/friend/${id}`) as Href)}
        singleLine
        chevron={false}
        bare
        first={first}
      />
    </View>
  );
}

function Balance({ cents }: { cents: number }) {
  // Zero is neither owed nor owing, so it gets a word in a muted colour instead of an amount.
  if (cents === 0) {
    return (
      <Text variant="bodyMedium" color={colors.textMuted}>
        Settled
      </Text>
    );
  }
  // The sign goes into the colour alone: -1200 is drawn as $12.00 in the negative colour.
  return <Money cents={Math.abs(cents)} color={cents > 0 ? colors.positive : colors.negative} />;
}
