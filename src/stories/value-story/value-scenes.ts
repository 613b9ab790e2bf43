/**
 * Holds the wording of the value story: what each scene says, what its button reads and what a
 * screen reader is told of its picture. The order of `VALUE_SCENES` is the order of the story, and
 * `ValueStory` steps through it by position. Each key also picks the scene's animated frame and
 * identifies the scene while it fades and is timed, so keys have to stay unique.
 */
export type SceneKey = 'snap' | 'personal' | 'days' | 'period' | 'settle';

type ValueScene = {
  key: SceneKey;
  title: string;
  body: string;
  button: string;
  /** What a screen reader says of the picture. */
  picture: string;
};

/**
 * The amounts in `picture` are written out by hand. The test next door works them out again from
 * the demo data, so both have to change together.
 */
export const VALUE_SCENES: readonly ValueScene[] = [
  {
    key: 'snap',
    title: 'Snap the receipt.',
    body: 'Hovi reads the shop, the total, the date and every line on it. No typing.',
    button: 'Next',
    picture: 'A Coles receipt being read: shop Coles, total $74.31, 21 September 9:59 pm, 14 items.',
  },
  {
    key: 'personal',
    title: "Tap what's personal.",
    body: 'Pick and choose which items are personal, which is to be shared.',
    button: 'Cool! What else?',
    picture:
      "The Coke is yours, the mayo Tavi's, the bread Kelu's; the rest is shared. You pay $19.53, Tavi $18.93, Kelu $20.83, Lunda $15.02.",
  },
  {
    key: 'days',
    title: 'Away? pay less.',
    body: "If someone is away, they don't pay for the bill during that time. Fair, right?",
    button: 'Nice. And?',
    picture:
      'A $242 electricity and gas bill split by days at home. Lunda was away 32 of 92 days and pays $43.22, not $60.50.',
  },
  {
    key: 'period',
    title: 'Everyone logs. Hovi keeps count.',
    body: 'Bills, groceries and takeaway from the whole house, in one list.',
    button: 'Okay. How do we settle?',
    picture:
      '$852.61 spent this period across 12 expenses. Kelu chipped in $301.80, you $257.21, Tavi $149.85, Lunda $143.75.',
  },
  {
    key: 'settle',
    title: 'Settle easily.',
    body: 'Hovi works out who pays whom, in the least transactions possible.',
    button: 'Set up my house',
    picture: 'Settled. Lunda pays Kelu $65.84. Tavi pays Kelu $20.56 and you $43.10.',
  },
];
