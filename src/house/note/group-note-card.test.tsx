/*
 * Follows one house note through a save that fails and a retry that succeeds, with `setGroupNote`
 * mocked so that the test decides when each save ends. The card must show the new text during the
 * save and the stored text after the failure.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { setGroupNote } from '@/core/groups/groups';
import { GroupNoteCard } from './group-note-card';
import { saveHouseNote } from './save-note';

jest.mock('@/core/groups/groups', () => ({
  setGroupNote: jest.fn(),
  isNoteChanged: ({ code }: { code?: string }) => code === 'WG001',
}));

const members = [{ user_id: 'ada', short_name: 'Ada' }] as never;
/**
 * The author is not among `members`, so the card has to show the date without a name.
 */
const group = { id: 'house', note: 'Old', note_updated_by: 'gone', note_updated_at: '2026-01-05T12:00:00' };

test('a note shows while it is being saved; when that fails, the stored one does, with a way to try again', async () => {
  await render(<GroupNoteCard group={group as never} members={members} onEdit={() => {}} />);
  expect(screen.getByText('Edited 5 Jan')).toBeVisible();

  // The promise below puts its own reject in here as soon as it is created, so the save stays open
  // until the test calls `refuse`.
  let refuse = () => {};
  jest.mocked(setGroupNote).mockReturnValueOnce(
    new Promise((_, reject) => {
      refuse = () => reject(new Error('Network request failed'));
    }),
  );
  const refreshHouse = async () => {};
  await act(
    async () => void saveHouseNote({ groupId: 'house', note: 'New', before: 'Old', by: 'ada', refreshHouse }),
  );
  expect(screen.getByText('New')).toBeVisible();
  expect(screen.getByText(/^Edited by Ada · /)).toBeVisible();

  await act(async () => refuse());
  expect(screen.getByText('Old')).toBeVisible();
  jest.mocked(setGroupNote).mockResolvedValueOnce(undefined);
  await fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  // The retry sends the same basis as the first attempt, 'Old', since that is still what is
  // stored.
  expect(setGroupNote).toHaveBeenLastCalledWith('house', 'New', 'Old');
  expect(screen.queryByText('Couldn’t save the note.')).toBeNull();
});
