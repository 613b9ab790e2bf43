/*
 * Takes the name, price, lifespan and contributors of something the house bought and stores them
 * in two steps. submit checks the fields and freezes them into a NewAsset, save creates the asset,
 * and saveContributions then adds each person's equal share under the new id. The steps fail
 * apart: when the contributions can't be written, their retry writes just them, so the asset isn't
 * created a second time. Prices are whole cents until they are handed to the data functions, which
 * take currency units.
 */
import { useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { faceMaker } from '@/core/groups/member-faces';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers } from '@/core/session/session-provider';
import { toggleIn } from '@/money/expense-filter';
import { amountTooLarge, nextPriceText, toDollars } from '@/money/money';
import { typedCents } from '@/money/per-person-amounts';
import { allocate } from '@/money/split';
import { showProblem } from '@/shell/alerts';
import { Button, Card, colors, Input, Row, SectionTitle, space, Text } from '@/ui';
import { usePriceTyping } from '@/ui/form/use-price-typing';
import { FACE_MARGIN, PeoplePicker } from '@/ui/people';
import { addAssetContributions, createSharedAsset } from './asset-data';

/**
 * Months; both the value the field starts with and the fallback for an unusable entry.
 */
const USUAL_LIFE = 24;
const NAME_MAX = 120;
/**
 * Allows up to 999 months.
 */
const LIFE_DIGITS = 3;

type AddAssetProps = { house: GroupRecord; userId: string; onChanged: () => Promise<void> };

/** Records something that the house has bought. */
export function AddAsset({ house, userId, onChanged }: AddAssetProps) {
  const active = useActiveMembers();
  const faceOf = faceMaker(active, userId, 'Housemate');
  const [name, setName] = useState('');
  const [price, setPrice] = useState('');
  const [life, setLife] = useState(String(USUAL_LIFE));
  // Empty stands for everyone; submit puts in all active members.
  const [picked, setPicked] = useState<readonly string[]>([]);
  const [saving, setSaving] = useState(false);
  // Missing fields are not complained about until a first submit has failed; from then on the
  // messages follow the typing.
  const [showMessages, setShowMessages] = useState(false);
  const nameField = useRef<TextInput>(null);
  const priceField = useRef<TextInput>(null);

  const cents = typedCents(price);
  const nameMissing = !name.trim();
  const priceMissing = cents === 0;
  // Unlike a missing price, one that is too large is reported while typing.
  const priceTooLarge = !priceMissing && amountTooLarge(cents);

  const priceError = priceTooLarge
    ? 'Keep it under 100,000,000'
    : showMessages && priceMissing
      ? 'Enter a price'
      : undefined;

  const onPriceTyped = usePriceTyping(price, setPrice);

  // Focus goes to the first field at fault: the name if it is missing, otherwise the price.
  function submit(): void {
    if (nameMissing || priceMissing || priceTooLarge) {
      setShowMessages(true);
      (nameMissing ? nameField : priceField).current?.focus();
      return;
    }
    const contributors = picked.length ? picked : active.map(({ user_id }) => user_id);
    void save({ name: name.trim(), cents, lifeMonths: lifeOf(life), contributors });
  }

  // Works on the asset it was given, not on the fields, so a retry saves what was submitted even
  // if the form has been edited since.
  async function save(asset: NewAsset): Promise<void> {
    setSaving(true);
    try {
      const id = await createSharedAsset({
        houseId: house.id,
        name: asset.name,
        price: toDollars(asset.cents),
        lifeMonths: asset.lifeMonths,
        createdBy: userId,
      });
      // Cleared only once the asset exists, so a failed creation leaves the typed values in place.
      // The lifespan stays as it was.
      setName('');
      setPrice('');
      setPicked([]);
      await saveContributions(id, asset);
    } catch (error) {
      showProblem({
        title: 'Couldn’t save the item',
        error,
        ghost: 'tiles',
        nothingChanged: true,
        retry: () => save(asset),
      });
    }
    setSaving(false);
  }

  /** Never fails: the thing itself is saved, and an alert offers to add who paid for it. */
  async function saveContributions(assetId: string, asset: NewAsset): Promise<void> {
    // The error is wrapped in an object so that null can mean success, whatever value the promise
    // was rejected with.
    const failure = await addAssetContributions(assetId, equalShares(asset)).then(
      () => null,
      (error: unknown) => ({ error }),
    );
    // The list is refreshed in both cases, because the asset is already stored.
    await onChanged();
    if (!failure) return;
    showProblem({
      title: 'Couldn’t save who chipped in',
      message: `${asset.name} is saved; who chipped in isn’t yet.`,
      error: failure.error,
      ghost: 'tiles',
      retry: () => saveContributions(assetId, asset),
    });
  }

  return (
    <>
      <SectionTitle>Add shared asset</SectionTitle>
      <Card pad="compact">
        <Input
          ref={nameField}
          label="What is it?"
          placeholder="e.g. Fridge"
          value={name}
          onChangeText={setName}
          maxLength={NAME_MAX}
          error={showMessages && nameMissing ? 'Add a name' : undefined}
        />
        <Row style={{ gap: space[3], alignItems: 'flex-start' }}>
          <Input
            ref={priceField}
            label={`Price (${house.currency})`}
            placeholder="0.00"
            keyboardType="decimal-pad"
            value={price}
            onChangeText={onPriceTyped}
            error={priceError}
            containerStyle={{ flex: 1 }}
          />
          <Input
            label="Lifespan (months)"
            keyboardType="number-pad"
            value={life}
            onChangeText={(text) => setLife((current) => nextPriceText(current, text))}
            maxLength={LIFE_DIGITS}
            containerStyle={{ flex: 1 }}
          />
        </Row>
        <Text variant="caption" color={colors.textMuted} style={{ marginBottom: space[2] }}>
          Who chipped in? (everyone if none picked — split equally)
        </Text>
        <View style={{ marginBottom: space[4], marginLeft: -FACE_MARGIN }}>
          <PeoplePicker
            people={active.map(({ user_id }) => faceOf(user_id))}
            selected={picked}
            onToggle={(id) => setPicked(toggleIn(picked, id))}
          />
        </View>
        <Button title="Add asset" loading={saving} onPress={submit} />
      </Card>
    </>
  );
}

/**
 * The form's values as fixed at submit: name trimmed, price in whole cents, contributors filled
 * in.
 */
type NewAsset = { name: string; cents: number; lifeMonths: number; contributors: readonly string[] };

/** Whole months; anything that is no lifespan gives the usual one. */
function lifeOf(text: string): number {
  // "18" gives 18, while "", "0" and anything that parses to NaN give 24, since NaN > 0 is false.
  const months = Number.parseInt(text, 10);
  return months > 0 ? months : USUAL_LIFE;
}

/** Cents that can't be shared go to the first. */
function equalShares({ cents, contributors }: Pick<NewAsset, 'cents' | 'contributors'>) {
  // Everyone weighs 1, and the split is made in cents before turning to currency units: 900 cents
  // among three come to 300 each, stored as 3.00.
  const shares = allocate(
    cents,
    contributors.map(() => 1),
  );
  // Shares are matched to people by position, so the order of contributors must not change in
  // between.
  return contributors.map((userId, index) => ({ userId, amount: toDollars(shares[index]!) }));
}
