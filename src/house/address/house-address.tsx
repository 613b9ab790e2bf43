/*
 * Lets a house's address, and for admins its name, be edited on one scrolling page. HousePage
 * hands over the house, and AddressPage takes its whole state from useHouseAddress. While that
 * state holds a review, the page asks for confirmation in place of the form. Control goes back to
 * the form when the review is closed, or once the address is stored.
 */
import { View } from 'react-native';
import { isAdminOf } from '@/core/groups/find-member';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { HousePage } from '@/shell/fallback/house-page';
import { BOTTOM_INSET, colors, PAGE_PAD, SheetScroll, space, Text } from '@/ui';
import { useReveal } from '@/ui/sheets/use-reveal';
import { PageProblem } from '@/ui/states';
import { AddressForm } from './address-form';
import { AddressReview } from './address-review';
import { useHouseAddress } from './use-house-address';

/** Where the house is, and for its admins also its name. */
export function HouseAddress() {
  const { house, session } = useSession();
  // The title needs this before HousePage hands over a house, so it is worked out here and passed
  // down.
  const isAdmin = isAdminOf(useActiveMembers(), session?.user.id);
  return (
    <HousePage title={isAdmin || !house ? 'Name & address' : 'Address'}>
      {(house) => <AddressPage house={house} isAdmin={isAdmin} />}
    </HousePage>
  );
}

function AddressPage({ house, isAdmin }: { house: GroupRecord; isAdmin: boolean }) {
  // The state lives above both views, so what was typed is still there when the user goes back
  // from the review. A failed save likewise shows its problem above whichever view is open.
  const page = useHouseAddress(house, isAdmin);
  const { review } = page;
  const { scroll, reveal } = useReveal();
  return (
    <SheetScroll
      {...scroll}
      contentContainerStyle={{
        padding: PAGE_PAD,
        paddingBottom: BOTTOM_INSET,
        gap: space[4],
      }}
    >
      <PageProblem problem={page.problem} />
      {review ? (
        <>
          <View style={{ gap: space[1] }}>
            <Text variant="title2" accessibilityRole="header">
              Is this right?
            </Text>
            <Text variant="caption" color={colors.textMuted}>
              Check the suburb — one postcode often covers several.
            </Text>
          </View>
          <AddressReview
            review={review}
            busy={page.busy}
            onChange={page.setSuburb}
            onBack={page.closeReview}
            onConfirm={page.confirmReview}
          />
        </>
      ) : (
        <>
          <Text variant="caption" color={colors.textMuted}>
            Used on your house page, invites and the map.
          </Text>
          <AddressForm page={page} isAdmin={isAdmin} onReveal={reveal} />
        </>
      )}
    </SheetScroll>
  );
}
