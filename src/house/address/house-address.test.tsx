import { fireEvent, render, screen } from '@testing-library/react-native';
import { setHouseName, updateGroupSettings } from '@/core/groups/groups';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';
import { geocodeAll } from '../places/geocoder';
import { HouseAddress } from './house-address';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn(), useActiveMembers: jest.fn() }));
jest.mock('@/core/groups/groups', () => ({
  HOUSE_NAME_MAX: 80,
  houseNameErrorMessage: () => 'Only an admin can rename the house.',
  setHouseName: jest.fn(),
  updateGroupSettings: jest.fn(),
}));
jest.mock('@/core/groups/members', () => ({}));
jest.mock('@/core/groups/member-faces', () => ({}));
jest.mock('@/platform/random', () => ({ randomUuid: () => 'token' }));
jest.mock('@/shell/confirm', () => ({ useConfirm: jest.fn() }));
jest.mock('../places/geocoder');

const confirm = jest.fn();
const found = { lat: -33.8, lng: 151.2, normalised: { street: 'Wattle Street', suburb: 'Newtown' } };
const place = { lat: -33.8, lng: 151.2 };

const field = (label: string) => screen.getByLabelText(label);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

const homeOf = (house: object) =>
  jest.mocked(useSession).mockReturnValue({
    house: { id: 'house', name: 'Home', addr_state: 'VIC', ...house },
    session: { user: { id: 'ada' } },
    refreshHouse: jest.fn(),
  } as never);

beforeEach(async () => {
  jest.clearAllMocks();
  jest.mocked(useConfirm).mockReturnValue(confirm);
  jest.mocked(useActiveMembers).mockReturnValue([{ user_id: 'ada', role: 'admin' }] as never);
  homeOf({});
  await render(<HouseAddress />);
  await fireEvent.changeText(field('Unit / apt'), '4');
  await fireEvent.changeText(field('Street name'), 'wattle');
  await fireEvent.changeText(field('Suburb'), 'Enmore');
  await fireEvent.changeText(field('Postcode'), '20x425');
});

test('a typed address is stored where the map has it, in the suburb that the user picks', async () => {
  jest.mocked(geocodeAll).mockResolvedValue([found]);
  await press('Save');
  expect(geocodeAll).toHaveBeenCalledWith('wattle, Enmore VIC 2042, Australia');
  await press('Enmore');
  await press('Confirm address');
  const stored = { ...place, addr_street: 'Wattle Street', addr_suburb: 'Enmore', addr_unit: '4' };
  expect(updateGroupSettings).toHaveBeenCalledWith('house', expect.objectContaining(stored));
  expect(setHouseName).not.toHaveBeenCalled();
});

test('an address that the map does not know is stored without a place, if the user wants it', async () => {
  jest.mocked(geocodeAll).mockResolvedValue([]);
  confirm.mockResolvedValueOnce(false);
  await press('Save');
  expect(updateGroupSettings).not.toHaveBeenCalled();
  confirm.mockResolvedValueOnce(true);
  await press('Save');
  expect(updateGroupSettings).toHaveBeenCalledWith(
    'house',
    expect.objectContaining({ lat: null, lng: null, address: '4/wattle, Enmore VIC 2042' }),
  );
});

test('a refused name is named as such, and a further try takes the name that stands there by then', async () => {
  jest.mocked(geocodeAll).mockResolvedValue([found]);
  jest.mocked(setHouseName).mockRejectedValueOnce(new Error('HN001'));
  await fireEvent.changeText(field('House name'), ' The Mill ');
  await press('Save');
  await press('Confirm address');
  expect(screen.getByText('Only an admin can rename the house.')).toBeVisible();
  await fireEvent.changeText(field('House name'), 'The Barn');
  await press('Retry');
  expect(jest.mocked(setHouseName).mock.calls).toEqual([
    ['house', 'The Mill'],
    ['house', 'The Barn'],
  ]);
  expect(updateGroupSettings).toHaveBeenCalledTimes(2);
});

test('a unit neither moves the house nor takes back the name that a housemate gives it meanwhile', async () => {
  const stored = {
    ...place,
    addr_number: '7',
    addr_street: 'Wattle Street',
    addr_suburb: 'Enmore',
    place_id: 'wattle-7',
  };
  homeOf(stored);
  await screen.unmount();
  await render(<HouseAddress />);
  homeOf({ ...stored, name: 'The Den' });
  await fireEvent.changeText(field('Unit / apt'), '4');
  await press('Save');
  expect(updateGroupSettings).toHaveBeenCalledWith(
    'house',
    expect.objectContaining({ ...place, addr_unit: '4', place_id: 'wattle-7' }),
  );
  expect(setHouseName).not.toHaveBeenCalled();
  expect(geocodeAll).not.toHaveBeenCalled();
});
