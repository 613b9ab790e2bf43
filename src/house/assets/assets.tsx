/*
 * Lists what the house owns together, with the form for adding more at the end of the same scroll
 * view. AssetList loads the assets, hands each to an AssetCard, and gives its refresh to both the
 * offline notice and AddAsset, so a new asset shows up without leaving the page.
 */
import { View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { useFocusData } from '@/core/data/use-focus-data';
import { peopleOf } from '@/core/groups/people';
import { useWhoIsHereNow } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers } from '@/core/session/session-provider';
import { assetCurrentValue } from '@/money/asset-value';
import { monthOnPhone } from '@/money/dates';
import { HousePage } from '@/shell/fallback/house-page';
import {
  BOTTOM_INSET,
  Card,
  colors,
  EmptyState,
  Money,
  OfflineNotice,
  PAGE_PAD,
  Row,
  space,
  Text,
} from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { SkeletonRows } from '@/ui/skeletons';
import { AddAsset } from './add-asset';
import { fetchSharedAssets, type SharedAssetRecord } from './asset-data';

/** What the house has bought together, and what it is worth today. */
export function Assets() {
  useWhoIsHereNow();
  return (
    <HousePage title="Shared assets">
      {(house, userId) => <AssetList house={house} userId={userId} />}
    </HousePage>
  );
}

function AssetList({ house, userId }: { house: GroupRecord; userId: string }) {
  // The first load shows either placeholders or the error. Once there are assets, a later error
  // doesn't replace them. The form is shown in all of these states, so something can be added even
  // while the list is missing.
  const { data: assets, error, refresh } = useFocusData(() => fetchSharedAssets(house.id), [house.id]);
  return (
    <KeyboardAwareScrollView
      keyboardShouldPersistTaps="handled"
      bottomOffset={space[6]}
      contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
    >
      {!assets && error && <OfflineNotice error={error} onRetry={refresh} />}
      {!assets &&
        !error &&
        [0, 1].map((card) => (
          <Card key={card} pad="compact">
            <SkeletonRows count={1} avatar={0} />
          </Card>
        ))}
      {assets?.length === 0 && <EmptyState ghost="tiles" badge="0" title="No shared assets yet" />}
      {assets?.map((asset) => (
        <AssetCard key={asset.id} asset={asset} currency={house.currency} />
      ))}
      <AddAsset house={house} userId={userId} onChanged={refresh} />
    </KeyboardAwareScrollView>
  );
}

function AssetCard({ asset, currency }: { asset: SharedAssetRecord; currency: string }) {
  // The contributions are optional in the record, hence the empty default. The purchase date gets
  // a midnight time before it is formatted: JavaScript reads a bare "2026-03-01" as UTC, which is
  // still February west of Greenwich, but reads a date with a time and no zone as local.
  const { name, price, purchased_on, life_months, asset_contributions = [] } = asset;
  const { nameOf } = peopleOf(useActiveMembers(), '?');
  // These are the people who paid, in the order of their rows; with none, the caption ends after
  // the price.
  const firstNames = asset_contributions.map(({ user_id }) => nameOf(user_id));
  // With large letters the current worth moves below the name, and the name gives up its flex,
  // which would otherwise act on the height of the column.
  const worthBelow = useLargeLetters();
  return (
    <Card pad="compact">
      <Row style={[{ gap: space[3] }, worthBelow && { flexDirection: 'column', alignItems: 'stretch' }]}>
        <View style={!worthBelow && { flex: 1 }}>
          <Text variant="title3">{name}</Text>
          <Text variant="caption" color={colors.textMuted}>
            Bought {monthOnPhone(`${purchased_on}T00:00:00`)} for{' '}
            <Money dollars={price} currency={currency} variant="caption" color={colors.textMuted} />
            {firstNames.length > 0 && ` · ${firstNames.join(', ')}`}
          </Text>
        </View>
        <View style={{ alignItems: 'flex-end' }}>
          <Money
            dollars={assetCurrentValue(price, purchased_on, life_months)}
            currency={currency}
            color={colors.positive}
          />
          <Text variant="caption" color={colors.textFaint}>
            now worth
          </Text>
        </View>
      </Row>
    </Card>
  );
}
