import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { WordedError } from '@/core/problems';
import { PersonPicker, type PersonPickerProps } from './person-picker';

jest.mock('./email-invitations', () => ({ isValidInviteEmail: (text: string) => text.includes('@') }));

const person = (name: string, caption?: string) => ({
  id: name.toLowerCase(),
  name,
  caption,
  imageUrl: null,
});
const people = [person('Ana Lee', '@lee'), person('Ben'), person('Cai', '@cai_b')];

/** What the screen around it keeps, as the picker changes it. */
let picked: string[] = [];
const onNext = jest.fn();
const onAddNew = jest.fn();

function Around(props: Partial<PersonPickerProps>) {
  const [selected, setSelected] = useState<string[]>([]);
  const [query, setQuery] = useState('');
  picked = selected;
  return (
    <PersonPicker
      people={people}
      recents={['cai', 'gone']}
      selected={selected}
      onToggle={(id) =>
        setSelected((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]))
      }
      onNext={onNext}
      query={query}
      onQuery={setQuery}
      onPickFound={() => {}}
      emailRequired
      onAddNew={onAddNew}
      {...props}
    />
  );
}

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const type = (field: string, text: string) => fireEvent.changeText(screen.getByLabelText(field), text);
const texts = () => screen.getAllByText(/^(Ana Lee|Ben|Cai|Recents|All|Your people)$/).map(textOf);
const textOf = (element: { children: unknown[] }) => element.children.join('');

beforeEach(() => jest.clearAllMocks());

test('recent people come first, and a search goes through everybody by name and username', async () => {
  await render(<Around />);
  expect(texts()).toEqual(['Recents', 'Cai', 'All', 'Ana Lee', 'Ben']);
  await type('Name or @username', ' @B ');
  expect(texts()).toEqual(['Your people', 'Ben']);
  await type('Name or @username', '@CAI_');
  expect(texts()).toEqual(['Your people', 'Cai']);
});

test('people of one name are told apart by ear too', async () => {
  const annas = ['@anna_k', '@annakow'].map((caption) => ({ ...person('Anna', caption), id: caption }));
  await render(<Around people={[...people, ...annas]} />);
  await press('Anna, @annakow');
  expect(picked).toEqual(['@annakow']);
});

test('several people are picked up to the limit, one person at once', async () => {
  await render(<Around maxSelect={2} />);
  expect(screen.getByRole('button', { name: 'Next' })).toBeDisabled();
  await press('Ana Lee');
  await press('Ben');
  await press('Cai');
  expect(picked).toEqual(['ana lee', 'ben']);
  await press('Ben, picked');
  await press('Next · 1 person');
  expect(onNext).toHaveBeenCalledTimes(1);
  await screen.unmount();

  await render(<Around maxSelect={1} />);
  await press('Ben');
  await press('Ben');
  expect([picked, onNext.mock.calls.length]).toEqual([['ben'], 3]);
});

test('somebody new is added with an address, and what was typed stays when that fails', async () => {
  await render(<Around />);
  await type('Name or @username', ' @Dan');
  await press('Add someone new');
  expect(screen.getByLabelText('Name')).toHaveDisplayValue('Dan');
  await press('Add');
  expect(screen.getByText('Add their email so they get the invite.')).toBeVisible();
  await type('Email', 'dan');
  expect(screen.getByText('That doesn’t look like an email address.')).toBeVisible();

  await type('Email', 'dan@example.com ');
  onAddNew.mockRejectedValueOnce(new WordedError('That’s your own email address.'));
  await press('Add');
  expect(await screen.findByText('That’s your own email address.')).toBeVisible();
  expect(screen.getByLabelText('Name')).toHaveDisplayValue('Dan');

  onAddNew.mockResolvedValueOnce('dan');
  await press('Add');
  await act(async () => {});
  expect(onAddNew).toHaveBeenLastCalledWith({ name: 'Dan', email: 'dan@example.com' });
  expect(picked).toEqual(['dan']);
  expect(screen.getByLabelText('Name or @username')).toHaveDisplayValue('');
});
