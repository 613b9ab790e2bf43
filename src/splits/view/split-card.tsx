/*
 * Draws one stored split as a card: its head, the dates and mode, the lines it was made of, and
 * what each person pays. The card reads everything from its props and fetches nothing; amounts
 * arrive in cents, already worked out in the detail. The caller's `facesOf` turns owners and
 * shares into faces, which the item lines and the share rows both use. The one piece of state is
 * whether the photo is open.
 */
import { type ReactNode, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { fullDayOnPhone, shortDateOnPhone, timeOnPhone } from '@/money/dates';
import type { FriendSplitDetail, FriendSplitItem, FriendSplitOwner } from '@/money/friend-split';
import { toDollars } from '@/money/money';
import type { FriendSplitRecord } from '@/money/records';
import { countPrefix, measureCaption } from '@/receipts';
import { Card, CardDivider, colors, IconTile, Money, PhotoLightbox, Row, radius, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { FaceAvatar, joinNames, OwnerFaces, type PersonFace } from '@/ui/people';
import { measureOf } from '../engine/split-lines';

/**
 * Has to give one face for each person, in the order they were passed, because Shares pairs faces
 * with shares by index.
 */
type FacesOf = (people: readonly FriendSplitOwner[]) => PersonFace[];

type SplitCardProps = {
  split: FriendSplitRecord;
  detail: FriendSplitDetail;
  facesOf: FacesOf;
  /** Null while there is no address, or no photo. */
  photoUrl: string | null;
};

/** The bill, what it was made of, and who pays what of it. */
export function SplitCard({ split, detail, facesOf, photoUrl }: SplitCardProps) {
  // The "T00:00:00" without a zone makes the bill's day parse as local midnight; a bare date would
  // be read as UTC and show the day before anywhere west of it. The photo row hangs on the stored
  // path, not on the address, so it already has its place while the address is still to come. The
  // items section is left out for a split without lines, and so is its divider.
  return (
    <Card pad="compact" style={{ marginBottom: 0 }}>
      <Head split={split} detail={detail} />
      <CardDivider />
      <View style={{ gap: space[2] }}>
        <DetailRow label="Date" value={fullDayOnPhone(new Date(`${split.spent_on}T00:00:00`))} />
        <DetailRow label="Logged" value={dayAndTime(new Date(split.created_at))} />
        <DetailRow label="Split" value={modeText(detail)} />
        {split.photo_path && <PhotoRow url={photoUrl} />}
      </View>
      {detail.items.length > 0 && <Items detail={detail} facesOf={facesOf} />}
      <CardDivider />
      <Shares detail={detail} facesOf={facesOf} />
      {detail.missingCents > 0 && (
        <>
          <CardDivider />
          <Text variant="caption" color={colors.textMuted}>
            A line from this split has been deleted since, so the shares no longer add up to the bill.
          </Text>
        </>
      )}
    </Card>
  );
}

const Head = ({ split, detail }: Pick<SplitCardProps, 'split' | 'detail'>) => (
  <Row style={{ flexWrap: 'wrap', gap: space[3] }}>
    <IconTile icon="receipt-outline" size={40} background={colors.accentWash} tint={colors.accentInk} />
    {/* A large amount moves to a line of its own before the title breaks within its words. */}
    <View style={{ flex: 1, minWidth: '44%' }}>
      <Text variant="title2" accessibilityRole="header">
        {split.description}
      </Text>
      <Text variant="caption" color={colors.textMuted}>
        {detail.shares.length} at the table
      </Text>
    </View>
    <Money cents={detail.totalCents} variant="title2" style={{ marginLeft: 'auto' }} />
  </Row>
);

/**
 * Only the value may shrink, so a long one wraps against the right edge while the label keeps its
 * full width.
 */
const DetailRow = ({ label, value }: { label: string; value: string }) => (
  <View style={{ flexDirection: 'row', justifyContent: 'space-between', gap: space[4] }}>
    <Text variant="bodyStrong">{label}</Text>
    <Text variant="caption" style={{ flexShrink: 1, textAlign: 'right' }}>
      {value}
    </Text>
  </View>
);

/**
 * Without an address the square stays as an empty, disabled tile and the lightbox is not mounted,
 * so the row keeps its size when the picture arrives.
 */
function PhotoRow({ url }: { url: string | null }) {
  const [open, setOpen] = useState(false);
  return (
    <Row style={{ justifyContent: 'space-between' }}>
      <Text color={colors.textMuted}>Photo</Text>
      <Press
        label="View the attached photo"
        disabled={!url}
        onPress={() => setOpen(true)}
        style={{
          width: 56,
          height: 56,
          borderRadius: radius.sm,
          overflow: 'hidden',
          backgroundColor: colors.sunk,
        }}
      >
        {url && <Image source={{ uri: url }} resizeMode="cover" style={StyleSheet.absoluteFill} />}
      </Press>
      {url && (
        <PhotoLightbox uri={url} closeLabel="Close photo" visible={open} onClose={() => setOpen(false)} />
      )}
    </Row>
  );
}

/**
 * Tax and tip come as one extra line after the items, and only when there is something to show:
 * `extraCents` of 0 adds no line.
 */
function Items({ detail: { items, extraCents }, facesOf }: Pick<SplitCardProps, 'detail' | 'facesOf'>) {
  return (
    <>
      <CardDivider />
      <View style={{ gap: space[3] }}>
        {items.map((item, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing of its own but its place
          <Line key={index} cents={item.cents}>
            <ItemText item={item} />
            <ItemOwners item={item} facesOf={facesOf} />
          </Line>
        ))}
        {extraCents > 0 && (
          <Line cents={extraCents}>
            <Text color={colors.textMuted}>Tax / tip</Text>
          </Line>
        )}
      </View>
    </>
  );
}

const Line = ({ cents, children }: { cents: number; children: ReactNode }) => (
  <Row style={{ gap: space[3] }}>
    <View style={{ flex: 1, gap: space[1] }}>{children}</View>
    <Money cents={cents} variant="caption" />
  </Row>
);

function ItemText({ item }: { item: FriendSplitItem }) {
  // Units and owners are parallel lists: units of 2 and 1 with the owners Ana and Ben give "Ana 2"
  // and "Ben 1". An item without units adds nothing.
  const units = item.units?.map((count, index) => `${item.owners[index]?.name} ${count}`) ?? [];
  const measure = measureOf(item);
  // A null measure caption is filtered out, so that no stray separator is left: with the units
  // above, the caption is just "Ana 2 · Ben 1". When nothing remains the string is empty and the
  // caption is not drawn.
  const caption = [measureCaption(measure, toDollars(item.cents)), ...units].filter(Boolean).join(' · ');
  return (
    <View>
      <Text numberOfLines={nameLines(2)}>{countPrefix(measure) + item.name}</Text>
      {caption !== '' && (
        <Text variant="caption" color={colors.textMuted} tabular>
          {caption}
        </Text>
      )}
    </View>
  );
}

function ItemOwners({ item: { owners }, facesOf }: { item: FriendSplitItem; facesOf: FacesOf }) {
  // A line that nobody in particular owns is worded as shared, rather than drawn with an empty row
  // of faces.
  if (!owners.length) {
    return (
      <Text variant="caption" color={colors.textMuted}>
        Shared
      </Text>
    );
  }
  // The same wording goes to the faces and to the text beside them; the text is hidden from screen
  // readers so that the names are not read out twice.
  const names = joinNames(owners.map(({ name }) => name));
  return (
    <Row style={{ gap: space[2] }}>
      <OwnerFaces people={facesOf(owners)} names={names} />
      <Text aria-hidden variant="caption" color={colors.textMuted} style={{ flexShrink: 1 }}>
        {names}
      </Text>
    </Row>
  );
}

/**
 * The weight is shown in `shares` mode alone, and not where it is null.
 */
function Shares({ detail: { shares, mode }, facesOf }: Pick<SplitCardProps, 'detail' | 'facesOf'>) {
  // Asked for all the shares at once, so that index n here belongs to share n below. The face's id
  // is also the row's key, so it has to differ between people.
  const faces = facesOf(shares);
  const amountBelow = useLargeLetters();
  return (
    <View style={{ gap: space[3] }}>
      {shares.map(({ name, cents, weight }, index) => {
        const face = faces[index]!;
        // Placed in one of two spots: under the name when letters are large, leaving the name the
        // full width, or else at the end of the row.
        const amount = <Money cents={cents} variant="bodyStrong" />;
        return (
          <Row key={face.id} style={{ gap: space[3] }}>
            <FaceAvatar face={face} size="xs" />
            <View style={{ flex: 1 }}>
              <Row style={{ gap: space[1] }}>
                <Text numberOfLines={nameLines(2)} style={{ flexShrink: 1 }}>
                  {name}
                </Text>
                {mode === 'shares' && weight !== null && (
                  <Text variant="caption" color={colors.textMuted}>
                    · pays for {weight}
                  </Text>
                )}
              </Row>
              {amountBelow && amount}
            </View>
            {!amountBelow && amount}
          </Row>
        );
      })}
    </View>
  );
}

/**
 * There is no default case, so a new mode fails type checking here until it has a wording.
 */
function modeText({ mode, shares }: FriendSplitDetail): string {
  switch (mode) {
    case 'exact':
      return 'By amounts';
    case 'itemised':
      return 'Itemised';
    case 'shares':
      return 'Unevenly';
    case 'equal':
      // People who pay nothing are not counted: shares of 1000, 1000 and 0 cents read "Equally
      // between 2", although the head of the card says 3 at the table.
      return `Equally between ${shares.filter(({ cents }) => cents > 0).length}`;
  }
}

const dayAndTime = (at: Date) => `${shortDateOnPhone(at)} · ${timeOnPhone(at)}`;
