import { fireEvent, render, screen } from '@testing-library/react-native';
import { askForCamera, openPhoto } from '@/platform/photo-picker';
import { PhotoFirstPanel } from './photo-first-panel';

jest.mock('@/platform/photo-picker', () => ({ askForCamera: jest.fn(), openPhoto: jest.fn() }));

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('a refused camera leads to the settings, and the library needs no permission', async () => {
  jest.mocked(askForCamera).mockResolvedValueOnce(false);
  const onPicked = jest.fn();
  await render(<PhotoFirstPanel onPicked={onPicked} onTypeIn={() => {}} />);
  await press('Take a photo');
  expect(openPhoto).not.toHaveBeenCalled();
  screen.getByText('Allow camera access for Hovi in Settings, or choose a photo instead.');
  screen.getByRole('link', { name: 'Open Settings' });

  jest.mocked(openPhoto).mockResolvedValueOnce(null).mockResolvedValueOnce({ uri: 'file:///a.jpg' });
  await press('Choose from library');
  expect(screen.queryByRole('link')).toBeNull();
  expect(onPicked).not.toHaveBeenCalled();
  await press('Choose from library');
  expect(onPicked).toHaveBeenCalledWith(expect.objectContaining({ uri: 'file:///a.jpg', base64: null }));
});
