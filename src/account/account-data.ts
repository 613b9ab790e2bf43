import { supabase } from '@/core/backend/client';

/** Whether receipts that the user scans may train the scanner. */
export async function saveShareScans(userId: string, on: boolean): Promise<void> {
  await supabase.from('profiles').update({ share_scans: on }).eq('id', userId).throwOnError();
}
