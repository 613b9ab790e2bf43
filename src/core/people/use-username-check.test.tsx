import { act, renderHook, waitFor } from '@testing-library/react-native';
import { noteRefusal } from '@/core/backend/refusals';
import { checkUsername } from './profiles';
import { useUsernameCheck } from './use-username-check';

jest.mock('./profiles', () => ({ checkUsername: jest.fn() }));

test('a free username that is refused after all is asked for again, and only once', async () => {
  const ask = jest.mocked(checkUsername).mockResolvedValueOnce('ok').mockResolvedValue('taken');
  const { result } = await renderHook(() => useUsernameCheck('sam', null));
  await waitFor(() => expect(result.current.verdict).toBe('ok'));
  await act(async () => noteRefusal());
  expect(result.current.verdict).toBe('taken');
  await act(async () => noteRefusal());
  expect(ask).toHaveBeenCalledTimes(2);
});
