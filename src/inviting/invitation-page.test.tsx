/*
 * Checks for which visitors leaving a dead invitation sets the join intent. The session and the
 * houseless flag are mocked and set per row, while the intent is written and read through its own
 * module.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useHouseless } from '@/core/flags/houseless';
import { joinIntentNow, setJoinIntent } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { InvitationProblem } from './invitation-page';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/flags/houseless', () => ({ useHouseless: jest.fn() }));

// The columns are who it is, the house, the houseless flag, `onRetry` and the intent expected. The
// first row meets all three conditions of `leave`; each later one breaks a single condition.
test.each([
  ['a newcomer', null, false, undefined, true],
  ['somebody with a house', { id: 'home' }, false, undefined, false],
  ['somebody who wants none', null, true, undefined, false],
  ['a newcomer without a network', null, false, () => {}, false],
])(
  'whether %s goes on to another code from an invitation that leads nowhere',
  async (_, house, houseless, onRetry, types) => {
    // The intent outlives a row, so the `true` of the first one would fail those after it.
    await setJoinIntent(false);
    jest.mocked(useSession).mockReturnValue({ house } as never);
    jest.mocked(useHouseless).mockReturnValue(houseless);
    await render(<InvitationProblem title="Gone" message="It has expired." onRetry={onRetry} />);
    await fireEvent.press(screen.getByRole('button', { name: house ? 'Back to your house' : 'Get started' }));
    expect(joinIntentNow()).toBe(types);
  },
);
