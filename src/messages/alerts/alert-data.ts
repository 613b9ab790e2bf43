import { supabase } from '@/core/backend/client';
import { insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { markChanged } from '@/core/data/focus-cache';
import { WordedError } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import { alertExpiryFrom, DEFAULT_ALERT_DAYS, type HouseAlertRecord } from './alert-rules';

const COLUMNS =
  '*, views:house_alert_views(user_id, seen_at), reactions:house_alert_reactions(user_id, emoji)';
const MOST = 40;

const alerts = () => supabase.from('house_alerts');
const onlyLiveAlerts = () => `expires_at.is.null,expires_at.gt.${new Date().toISOString()}`;

/** The newest alerts of a house, ended ones included. */
export async function fetchAllAlerts(houseId: string): Promise<HouseAlertRecord[]> {
  const { data } = await alerts()
    .select(COLUMNS)
    .eq('house_id', houseId)
    .order('created_at', { ascending: false })
    .limit(MOST)
    .throwOnError();
  return data;
}

/** The newest live alerts; none when they can't be read, so that Home shows all the rest. */
export async function fetchAlerts(houseId: string, limit = MOST): Promise<HouseAlertRecord[]> {
  const { data } = await alerts()
    .select(COLUMNS)
    .eq('house_id', houseId)
    .or(onlyLiveAlerts())
    .order('created_at', { ascending: false })
    .limit(limit);
  return data ?? [];
}

export async function countActiveAlerts(houseId: string): Promise<number> {
  const { count } = await alerts()
    .select('id', { count: 'exact', head: true })
    .eq('house_id', houseId)
    .or(onlyLiveAlerts())
    .throwOnError();
  return count ?? 0;
}

export async function fetchAlert(id: string): Promise<HouseAlertRecord | null> {
  const { data } = await alerts().select(COLUMNS).eq('id', id).maybeSingle().throwOnError();
  return data;
}

/** Keeps the first opening; a mark that fails is made at the next one. */
export async function markAlertSeen(alertId: string, userId: string): Promise<void> {
  await supabase
    .from('house_alert_views')
    .upsert(
      { alert_id: alertId, user_id: userId },
      { onConflict: 'alert_id,user_id', ignoreDuplicates: true },
    );
  // Home, which calls it new, looks again when it is back in front.
  markChanged();
}

/** Replaces the user's earlier reaction; null takes it back. */
export async function reactToAlert(alertId: string, userId: string, emoji: string | null): Promise<void> {
  const reactions = () => supabase.from('house_alert_reactions');
  if (emoji === null) {
    await twice(() => reactions().delete().eq('alert_id', alertId).eq('user_id', userId).throwOnError());
    return;
  }
  const reaction = { alert_id: alertId, user_id: userId, emoji };
  await twice(() => reactions().upsert(reaction, { onConflict: 'alert_id,user_id' }).throwOnError());
  dataChanged();
}

/** From one form the next alert takes the place of one whose answer got lost. */
export async function sendAlert(
  houseId: string,
  senderId: string,
  text: string,
  expiresAt: string | null = alertExpiryFrom(DEFAULT_ALERT_DAYS),
  form?: object,
): Promise<HouseAlertRecord> {
  const body = text.trim();
  if (!body) throw new WordedError('Write something first.');
  const row = { house_id: houseId, sender: senderId, body, expires_at: expiresAt };
  const writing = form && { form, takeBack: deleteAlert, nothingThere: '42501' };
  const alert = await insertOnce('house_alerts', row, '*', writing);
  notifyHouse({ event: 'alert.posted', id: alert.id });
  dataChanged();
  return alert;
}

export async function updateAlertExpiry(id: string, expiresAt: string | null): Promise<void> {
  await twice(() => alerts().update({ expires_at: expiresAt }).eq('id', id).throwOnError());
  dataChanged();
}

export async function deleteAlert(id: string): Promise<void> {
  await twice(() => alerts().delete().eq('id', id).throwOnError());
  dataChanged();
}
