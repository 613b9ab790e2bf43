import { renderHook } from '@testing-library/react-native';
import { supabase } from '@/core/backend/client';
import { useGroupRealtime } from './use-group-realtime';

jest.useFakeTimers();
// The real channels, over a line that never answers.
jest.mock('@/core/backend/client', () => {
  const { RealtimeClient } = jest.requireActual('@supabase/supabase-js');
  class SilentSocket {
    close() {}
    send() {}
  }
  const options = { transport: SilentSocket, params: { apikey: 'key' } };
  return { supabase: new RealtimeClient('ws://127.0.0.1', options) };
});

test('two pages of one trip each follow it, and go on when the other closes', async () => {
  const follow = () => renderHook(() => useGroupRealtime('trip', () => {}));
  const [first] = [await follow(), await follow()];
  expect(supabase.getChannels()).toHaveLength(2);
  await first.unmount();
  await follow();
  const following = supabase.getChannels().filter(({ state }) => state === 'joining');
  expect(following).toHaveLength(2);
});
