/*
 * Plays the first run in replay mode from the address to the closing welcome, with a made-up
 * session, an empty backend client and simple fakes for the camera and the address sheet. Fake
 * timers carry it past the animations. Two helpers set the pace: `touch` presses and lets no time
 * pass, `press` waits afterwards, and a touch followed by a press makes a double press.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useSession } from '@/core/session/session-provider';
import { FlowModeProvider } from '@/first-run/flow';
import { HouseSetup } from './house-setup';

// Nothing but what the session knows: a replay that asked the backend for anything would fail.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
// Returns nothing yet; the test sets the session before it renders.
jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
// No permission is known and the camera draws nothing, so the test needs no native camera.
jest.mock('@/platform/qr-camera', () => ({
  useCameraPermissions: () => [null, async () => ({})],
  QrCamera: () => null,
}));
jest.mock('../address/address-sheet', () => {
  // Jest lifts its mocks above the imports, so the factory has to fetch Text itself.
  const { Text } = jest.requireActual('react-native');
  const parts = {
    unit: '',
    number: '3',
    street: 'Maple Street',
    suburb: 'Newtown',
    state: 'NSW',
    postcode: '',
  };
  // Nothing here says that the address has a house, so the flow goes to the nickname and not to
  // the house that exists.
  const address = { parts, formatted: '3 Maple Street', lat: 0, lng: 0, placeId: 'maple' };
  return {
    AddressSheet: ({ visible, onPick }: { visible: boolean; onPick: (picked: unknown) => void }) =>
      visible && <Text onPress={() => onPick(address)}>3 Maple Street</Text>,
  };
});

const touch = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * Moves the fake clock on by three seconds. The async act also lets waiting promises settle before
 * the next check.
 */
const wait = () => act(async () => void jest.advanceTimersByTime(3000));
const press = async (name: string | RegExp) => {
  await touch(name);
  await wait();
};

test('the first run can be replayed to its end without a write', async () => {
  jest.useFakeTimers();
  const profile = { name: 'Ana Lu', username: 'ana', username_chosen: true, arrived_year: 2019 };
  jest.mocked(useSession).mockReturnValue({
    session: { user: { id: 'me', app_metadata: {}, user_metadata: {} } },
    members: [],
    profile,
    house: null,
    refreshHouse: async () => {},
  } as never);
  const onDone = jest.fn();
  const onSignOut = jest.fn();
  await render(
    <FlowModeProvider mode="replay" close={() => {}}>
      <HouseSetup route="onboarding" onDone={onDone} onSignOut={onSignOut} />
    </FlowModeProvider>,
  );
  await wait();
  // Used twice, because going back to the profile means that the address is picked anew.
  const pickAddress = async () => {
    await press(/^Address/);
    await fireEvent.press(screen.getByText('3 Maple Street'));
    await press('Continue');
  };
  await pickAddress();
  // The second half of a double press on Back doesn't sign out.
  await touch('Back');
  await press('Back');
  expect(onSignOut).not.toHaveBeenCalled();
  await pickAddress();
  await press('Use Maple St House');
  await press('Continue');
  await press('One more');
  await press('Build my Hovi');
  // The seats and the code appear although the backend client is empty, so a replay doesn't need a
  // house that was really made.
  expect(screen.getByText('4 SEATS WAITING')).toBeOnTheScreen();
  expect(screen.getByLabelText('House code 7 F 3 A 9 C')).toBeOnTheScreen();
  // The second half of a double press doesn't choose the notifications.
  await touch('Continue');
  // The button may carry either label here, and the test accepts both.
  await press(/^(Continue|Turn on notifications)$/);
  expect(onDone).not.toHaveBeenCalled();
  // By now time has passed since the last press, so this one counts and ends the run.
  await press(/^(Continue|Turn on notifications)$/);
  expect(onDone).toHaveBeenCalledTimes(1);
});
