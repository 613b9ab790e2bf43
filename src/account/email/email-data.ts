import { supabase } from '@/core/backend/client';
import { isNetworkError } from '@/core/problems';

/** Has codes sent that prove the new address and, where the service asks for it, the present one. */
export async function requestEmailChange(address: string): Promise<void> {
  const { error } = await supabase.auth.updateUser({ email: address });
  if (!error) return;
  // Asked for once more, new codes would make those worthless that are on their way.
  const isOnlyAnswerLost = async () => (await supabase.auth.getUser()).data.user?.new_email === address;
  if (!isNetworkError(error) || !(await isOnlyAnswerLost())) throw error;
}

/** Takes the code that was sent to an address. */
export async function verifyEmailCode(address: string, code: string): Promise<void> {
  const { error } = await supabase.auth.verifyOtp({ email: address, token: code, type: 'email_change' });
  if (error) throw error;
}

/** The account's address as the service has it now. */
export async function fetchOwnEmail(): Promise<string> {
  const { data, error } = await supabase.auth.getUser();
  if (error) throw error;
  return data.user.email ?? '';
}

/** Brings what the phone itself knows of the account up to date. */
export async function renewOwnAccount(): Promise<void> {
  await supabase.auth.refreshSession().catch(() => {});
}
