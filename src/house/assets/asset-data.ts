/*
 * Reads and writes the shared assets of a house and who paid towards them. An asset has to be
 * created first, because its contributions are stored under the id that createSharedAsset returns.
 * Both writes call dataChanged once they have succeeded.
 */
import { supabase } from '@/core/backend/client';
import { insertOnce, isStoredAlready } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import type { Row } from '@/database';
import { todayStr } from '@/money/dates';

/** Something that the house has bought together; after `life_months` it is worth nothing. */
export type SharedAssetRecord = Row<'shared_assets'> & {
  /** Who paid how much towards it, in currency units. */
  asset_contributions?: Pick<Row<'asset_contributions'>, 'asset_id' | 'user_id' | 'amount'>[];
};

/** The latest first. */
export async function fetchSharedAssets(houseId: string): Promise<SharedAssetRecord[]> {
  // A failed query rejects instead of passing for an empty list.
  const { data } = await supabase
    .from('shared_assets')
    .select('*, asset_contributions(*)')
    .eq('house_id', houseId)
    .order('purchased_on', { ascending: false })
    .throwOnError();
  return data ?? [];
}

export async function createSharedAsset(asset: {
  houseId: string;
  name: string;
  /**
   * In currency units, not cents.
   */
  price: number;
  lifeMonths: number;
  createdBy: string;
}): Promise<string> {
  const { houseId, name, price, lifeMonths, createdBy } = asset;
  const row = {
    house_id: houseId,
    name,
    price,
    life_months: lifeMonths,
    purchased_on: todayStr(),
    created_by: createdBy,
  };
  const { id } = await insertOnce('shared_assets', row, 'id');
  dataChanged();
  return id;
}

export async function addAssetContributions(
  assetId: string,
  contributions: readonly { userId: string; amount: number }[],
): Promise<void> {
  const rows = contributions.map(({ userId, amount }) => ({ asset_id: assetId, user_id: userId, amount }));
  // An error saying the rows are stored already counts as success, so running the insert again
  // does no harm. Other errors must be thrown by hand, as the client returns them.
  await twice(async () => {
    const { error } = await supabase.from('asset_contributions').insert(rows);
    if (error && !isStoredAlready(error)) throw error;
  });
  dataChanged();
}
