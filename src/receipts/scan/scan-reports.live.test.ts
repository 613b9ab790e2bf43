import { waitFor } from '@testing-library/react-native';
import { supabase } from '@/core/backend/client';
import { newAppUser } from '@/core/testing';
import { requestConfirm } from '@/shell/confirm';
import type { ScanSnapshot } from '../records';
import { reportScanAfterSave } from './scan-reports';

jest.mock('@/shell/confirm', () => ({ requestConfirm: jest.fn() }));

/** The beginning of a JPEG. */
const PHOTO = '/9j/4AAQSkZJRgABAQ==';

test('a misread receipt is sent once the user has agreed', async () => {
  const { id: userId } = await newAppUser();
  const snapshot: ScanSnapshot = {
    source: 'textract',
    lines: [{ text: 'CARD 1234 5678 9012 3456' }],
    merchant: 'Coles',
    total: 10,
    items: [],
    warning: 'Items add up to 8.00 but the receipt total says 10.00.',
  };
  const report = (agreed: boolean) =>
    new Promise<void>((onAnswered) => {
      jest.mocked(requestConfirm).mockResolvedValueOnce(agreed);
      reportScanAfterSave({
        userId,
        houseId: null,
        expenseId: null,
        shareScans: null,
        snapshot,
        outcome: { merchant: 'Coles', total: 10, items: [{ name: 'Milk', price: 10 }] },
        image: { uri: '', base64: PHOTO },
        onAnswered,
      });
    });
  const reports = async () => (await supabase.from('scan_reports').select('*').throwOnError()).data;
  const consent = async () =>
    (await supabase.from('profiles').select('share_scans').eq('id', userId).single().throwOnError()).data;

  await report(false);
  expect(await consent()).toEqual({ share_scans: false });
  expect(await reports()).toEqual([]);

  await report(true);
  expect(await consent()).toEqual({ share_scans: true });
  await waitFor(async () => expect(await reports()).toMatchObject([{ sent_at: expect.any(String) }]));
  expect(await reports()).toMatchObject([
    {
      reason: 'mismatch',
      lines: [{ text: 'CARD 0000 0000 0000 3456' }],
      corrected: { items: [{ name: 'Milk', price: 10 }] },
      photo_path: expect.stringContaining(userId),
    },
  ]);
});
