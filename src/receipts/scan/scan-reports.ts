/** Tells the maker of receipts that were read wrongly, when the user lets it. */

import { supabase } from '@/core/backend/client';
import { fireAndForget } from '@/core/fire-and-forget';
import { updateProfile } from '@/core/people/profiles';
import { base64ToArrayBuffer } from '@/core/photos/base64';
import { pickedImageBase64 } from '@/core/photos/encode';
import { appVersion, platformName } from '@/platform/device';
import { randomUuid } from '@/platform/random';
import { requestConfirm } from '@/shell/confirm';
import type { ScanSnapshot } from '../records';
import { maskLines } from './mask-digits';
import { type ReportReason, type ScanOutcome, scanReportReason } from './report-reason';

type ScanReport = {
  userId: string;
  houseId: string | null;
  expenseId: string | null;
  snapshot: ScanSnapshot;
  outcome: ScanOutcome;
  image: { uri: string; base64?: string | null } | null;
};

type ReportAfterSave = Omit<ScanReport, 'snapshot'> & {
  /** Null: no receipt was read. */
  snapshot: ScanSnapshot | null;
  /** Null: the user has not been asked yet. */
  shareScans: boolean | null | undefined;
  /** The user's answer has been stored. */
  onAnswered?: () => void;
};

/** Until the screen that the save leads to can ask. */
const QUESTION_DELAY_MS = 400;

/** Reports a misread receipt after its expense was saved. Nothing of it holds up or disturbs the user. */
export function reportScanAfterSave({ snapshot, shareScans, onAnswered, ...report }: ReportAfterSave): void {
  const reason = snapshot && shareScans !== false && scanReportReason(snapshot, report.outcome);
  if (!reason) return;
  const send = () =>
    fireAndForget(
      () => sendScanReport({ ...report, snapshot, reason }),
      () => {},
    );
  if (shareScans) {
    send();
    return;
  }
  setTimeout(async () => {
    const agreed = await requestConfirm('scan.shareConsent');
    if (agreed) send();
    await setShareScans(report.userId, agreed);
    onAnswered?.();
  }, QUESTION_DELAY_MS);
}

/** When it can't be stored, the user is asked again after another scan. */
const setShareScans = (userId: string, share: boolean): Promise<void> =>
  updateProfile(userId, { share_scans: share }).catch(() => {});

async function sendScanReport({
  userId,
  houseId,
  expenseId,
  snapshot,
  outcome: { merchant, total, items },
  reason,
  image,
}: ScanReport & { reason: ReportReason }): Promise<void> {
  const { data } = await supabase
    .from('scan_reports')
    .insert({
      user_id: userId,
      house_id: houseId,
      expense_id: expenseId,
      source: snapshot.source,
      reason,
      photo_path: image && (await uploadPhoto(userId, image).catch(() => null)),
      lines: maskLines(snapshot.lines),
      scanned: scannedOf(snapshot),
      corrected: { merchant, total, items },
      app_version: appVersion,
      platform: platformName,
    })
    .select('id')
    .single()
    .throwOnError();
  const body = { reportId: data.id };
  fireAndForget(
    () => supabase.functions.invoke('report-scan', { body }),
    () => {},
  );
}

async function uploadPhoto(userId: string, image: NonNullable<ScanReport['image']>): Promise<string | null> {
  const path = `${userId}/${randomUuid()}.jpg`;
  const { error } = await supabase.storage
    .from('scan-reports')
    .upload(path, base64ToArrayBuffer(await pickedImageBase64(image)), { contentType: 'image/jpeg' });
  return error ? null : path;
}

function scannedOf({ source, merchant, total, items, warning, firstRead }: ScanSnapshot) {
  return firstRead
    ? { ...firstRead, rescued_by: source, second_opinion: { merchant, total, items } }
    : { merchant, total, warning, items };
}
