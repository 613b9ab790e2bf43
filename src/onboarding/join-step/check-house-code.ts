import { CLAIM_ERROR, previewClaim } from '@/core/groups/placeholders';
import { fetchHousePreview, type HouseInvitePreview } from '@/core/invitations/group-previews';
import { JOIN_ERROR, joinErrorMessage } from '@/core/invitations/joining';
import { codeOf } from '@/core/problems';
import { CODE_UNKNOWN } from '@/first-run/flow';

export type CodeCheck =
  | { kind: 'found'; preview: HouseInvitePreview }
  /** It takes over a spot that stands for somebody. */
  | { kind: 'claim' }
  | { kind: 'problem'; message: string };

export const UNCHECKED = 'Couldn’t check that code. Check your connection and try again.';

/** Whether a code that is no invitation takes over a spot; one that did so before counts too. */
export async function isClaimCode(code: string): Promise<boolean> {
  try {
    await previewClaim(code);
    return true;
  } catch (error) {
    return codeOf(error) === CLAIM_ERROR.EXPIRED || codeOf(error) === CLAIM_ERROR.CLAIMED;
  }
}

/** What a code leads to, for somebody who lives in the given house or in none. Never fails. */
export async function checkHouseCode(code: string, houseId: string | null): Promise<CodeCheck> {
  try {
    const preview = await fetchHousePreview(code);
    return preview.house_id === houseId
      ? { kind: 'problem', message: 'That’s the code for the house you’re already in.' }
      : { kind: 'found', preview };
  } catch (error) {
    const reason = codeOf(error);
    if (reason === JOIN_ERROR.NOT_FOUND && (await isClaimCode(code))) return { kind: 'claim' };
    if (reason === JOIN_ERROR.NOT_FOUND || reason === JOIN_ERROR.EXPIRED) {
      return { kind: 'problem', message: CODE_UNKNOWN };
    }
    return { kind: 'problem', message: reason.startsWith('WH') ? joinErrorMessage(error) : UNCHECKED };
  }
}
