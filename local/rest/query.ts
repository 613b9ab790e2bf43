/*
 * Turns the query string into a tree of what to select, filter, order and cut, for the table
 * itself and for each embed inside it. `select` has to be read first, because keys such as
 * `owner.name` find their place by walking down the embeds it has created. Apart from plain
 * numbers, texts are read by a `Scanner` of their own, whose methods take pieces from the left and
 * move one shared position. Callers finish with `end()`, so leftover text is refused. Whether
 * tables and columns exist isn't asked here.
 */
import { refuse } from './errors';

/** A column, or a value inside of it: `data->a->>b`. */
export type Field = { name: string; path: { key: string; asText: boolean }[] };

export type Selected =
  { kind: 'all' } | { kind: 'column'; field: Field; alias?: string; cast?: string } | Embed;

/** Rows of a related table inside each row. */
export type Embed = {
  kind: 'embed';
  relation: string;
  /** The foreign key, column or table between that tells which of several relations is meant. */
  hint?: string;
  alias?: string;
  /** Rows without a related one are left out. */
  inner: boolean;
  /** The related row's columns stand among the row's own. */
  spread: boolean;
  read: Read;
};

/**
 * Groups nest to any depth. The conditions of a read stand side by side and must all hold, so a
 * top-level `or` is one entry among them.
 */
export type Condition =
  | { kind: 'and' | 'or'; negated: boolean; conditions: Condition[] }
  | {
      kind: 'filter';
      field: Field;
      negated: boolean;
      operator: string;
      /** `like(any).{a*,b*}` compares with each of several values. */
      each?: 'any' | 'all';
      /**
       * A list for the operator `in`, text for the others; `null` and `true` are words here too.
       */
      value: string | string[];
    };

/**
 * With `relation` set, as in `order=owner(name)`, the outer rows are sorted by a column of their
 * related row. Sorting the rows within an embed is `owner.order=name` and lands in the embed's own
 * read.
 */
type Order = { relation?: string; field: Field; descending: boolean; nulls?: 'first' | 'last' };

/** What to read of one table, with all that hangs on it. */
export type Read = {
  select: Selected[];
  where: Condition[];
  order: Order[];
  limit?: number;
  offset?: number;
};

/**
 * `columns` and `onConflict` matter to writes alone and stay undefined without their key, so that
 * the writer can fall back on the body's keys or the primary key.
 */
export type Query = { read: Read; columns?: string[]; onConflict?: string[] };

const OPERATORS = [
  'eq',
  'neq',
  'gt',
  'gte',
  'lt',
  'lte',
  'like',
  'ilike',
  'match',
  'imatch',
  'is',
  'isdistinct',
  'in',
  'cs',
  'cd',
  'ov',
  'sl',
  'sr',
  'nxl',
  'nxr',
  'adj',
];
const IS_VALUES = ['null', 'not_null', 'true', 'false', 'unknown'];

/** The whole query string; keys that `isArgument` claims belong to the called function. */
export function parseQuery(
  parameters: URLSearchParams,
  isArgument: (key: string) => boolean = () => false,
): Query {
  // Of several `select` keys the first counts. A missing one means `*`, an empty one no columns at
  // all.
  const read = emptyRead(parseSelect(parameters.get('select') ?? '*'));
  const query: Query = { read };
  // Repeated filters add up: `id=gt.1&id=lt.9` gives two conditions. For `order`, `limit`,
  // `offset`, `columns` and `on_conflict` the last one wins.
  for (const [key, value] of parameters) {
    if (key === 'select' || isArgument(key)) continue;
    if (key === 'columns') query.columns = names(value, key);
    else if (key === 'on_conflict') query.onConflict = names(value, key);
    else addToRead(read, key, value);
  }
  return query;
}

const emptyRead = (select: Selected[]): Read => ({ select, where: [], order: [] });

/** Keys lead through embeds to what they are about: `owner.name=eq.Ada`, `owner.order=name`, `owner.or=(…)`. */
function addToRead(root: Read, key: string, value: string): void {
  const scanner = new Scanner(key, 'filter');
  const steps = [scanner.field()];
  while (scanner.eat('.')) steps.push(scanner.field());
  scanner.end();
  // `a.b.name` gives the steps `a`, `b` and `name`: the last is the subject, those before it are
  // embeds. Arrows don't make steps, so `data->>x` stays one field with a path.
  const last = steps.pop()!;
  // In `owner.not.or` the `not` negates the group and must leave the steps, or it would be looked
  // up as an embed.
  const negated = steps.at(-1)?.name === 'not' && (last.name === 'and' || last.name === 'or');
  if (negated) steps.pop();
  // With no steps left this is the root itself; a step that names no embed is refused.
  const read = steps.reduce((parent, { name }) => embedNamed(parent, name).read, root);

  if (last.name === 'order') read.order = parseOrder(value);
  else if (last.name === 'limit') read.limit = wholeNumber(value, 'limit');
  else if (last.name === 'offset') read.offset = wholeNumber(value, 'offset');
  else if (last.name === 'and' || last.name === 'or') {
    const group = new Scanner(value, 'logic tree');
    read.where.push({ kind: last.name, negated, conditions: group.conditions() });
    group.end();
  } else {
    const operation = new Scanner(value, 'filter');
    // A value standing alone reaches to the end of the text, so commas and brackets in it need no
    // quotes: `name=eq.a,b.(c)` compares with `a,b.(c)`.
    read.where.push({ kind: 'filter', field: last, ...operation.operation(false) });
    operation.end();
  }
}

export function embedNamed(read: Read, name: string): Embed {
  const embed = findEmbed(read, name);
  if (embed) return embed;
  throw refuse(
    400,
    'PGRST108',
    `'${name}' is not an embedded resource in this request`,
    null,
    `Verify that '${name}' is included in the 'select' query parameter.`,
  );
}

/**
 * An alias takes the place of the name: `o:owner(name)` is found as `o`, not as `owner`. Of two
 * embeds with the same name the first is found.
 */
export function findEmbed(read: Read, name: string): Embed | undefined {
  return read.select.find(
    (item): item is Embed => item.kind === 'embed' && (item.alias ?? item.relation) === name,
  );
}

function parseSelect(text: string): Selected[] {
  const scanner = new Scanner(text, 'select parameter');
  // The scanner's list wants at least one item, so empty text is handled before it.
  const items = text === '' ? [] : scanner.selected();
  scanner.end();
  return items;
}

function parseOrder(text: string): Order[] {
  const scanner = new Scanner(text, 'order');
  const terms = scanner.list(() => {
    // In `owner(name)` the first name is read like a column and turns out to be the relation once
    // a bracket follows.
    let field = scanner.field();
    let relation: string | undefined;
    if (scanner.eat('(')) {
      relation = field.name;
      field = scanner.field();
      scanner.expect(')');
    }
    // The lookahead demands that the word ends here. For `name.sideways` nothing is taken, and the
    // text left over is refused by `end()`. No direction means ascending.
    const direction = scanner.match(/\.(asc|desc)(?=[.,]|$)/y)?.[1];
    const nulls = scanner.match(/\.nulls(first|last)(?=,|$)/y)?.[1] as Order['nulls'];
    return { relation, field, descending: direction === 'desc', nulls };
  });
  scanner.end();
  return terms;
}

function names(text: string, key: string): string[] {
  const scanner = new Scanner(text, key);
  const found = scanner.list(() => scanner.name());
  scanner.end();
  return found;
}

function wholeNumber(text: string, key: string): number {
  // Numbers of up to 15 digits are exact in JavaScript; longer ones might not be. Signs, fractions
  // and empty text are refused.
  if (/^\d{1,15}$/.test(text)) return Number(text);
  throw refuse(
    400,
    'PGRST100',
    `"failed to parse ${key} (${text})" (line 1, column 1)`,
    'expecting a number',
  );
}

/** Reads the small languages of the query string from left to right. */
class Scanner {
  /**
   * Index of the next unread character. It moves when something is taken and stays put when a
   * match fails.
   */
  private at = 0;

  constructor(
    private readonly text: string,
    private readonly what: string,
  ) {}

  /**
   * Patterns need the `y` flag: it ties the match to `lastIndex`, while a pattern without it would
   * search from the start of the text. An empty match counts as found.
   */
  match(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.text);
    if (found) this.at = pattern.lastIndex;
    return found;
  }

  eat(symbol: string): boolean {
    const there = this.text.startsWith(symbol, this.at);
    if (there) this.at += symbol.length;
    return there;
  }

  expect(symbol: string): void {
    if (!this.eat(symbol)) this.fail(`"${symbol}"`);
  }

  end(): void {
    if (this.at < this.text.length) this.fail('end of input');
  }

  /**
   * Reports the current position, counted from 1. A caller that wants to point at an earlier place
   * sets `at` back first, as `operation` does.
   */
  fail(expected: string): never {
    const found = this.text[this.at];
    throw refuse(
      400,
      'PGRST100',
      `"failed to parse ${this.what} (${this.text})" (line 1, column ${this.at + 1})`,
      `unexpected ${found ? `"${found}"` : 'end of input'} expecting ${expected}`,
    );
  }

  /**
   * There is at least one item, and a comma demands another, so `id,,name` and a trailing comma
   * fail in `item`.
   */
  list<T>(item: () => T): T[] {
    const items = [item()];
    while (this.eat(',')) items.push(item());
    return items;
  }

  /** Text in double quotes, with a backslash before quotes and backslashes inside. */
  quoted(): string | undefined {
    // `"a\"b"` gives `a"b`. If the closing quote is missing the result is undefined and nothing is
    // taken.
    return this.match(/"((?:[^"\\]|\\.)*)"/sy)?.[1]?.replace(/\\(.)/gs, '$1');
  }

  name(): string {
    // A hyphen may be part of a name, but an arrow ends it: `my-key->a` gives `my-key`.
    return this.quoted() ?? this.match(/(?:(?!->)[^.,():!"*])+/y)?.[0] ?? this.fail('a name');
  }

  field(): Field {
    const field: Field = { name: this.name(), path: [] };
    // `settings->a->>b` gives the keys `a`, kept as JSON, and `b`, taken as text.
    for (let arrow = this.match(/->>?/y); arrow; arrow = this.match(/->>?/y)) {
      field.path.push({ key: this.name(), asText: arrow[0] === '->>' });
    }
    return field;
  }

  selected(): Selected[] {
    return this.list(() => {
      if (this.eat('*')) return { kind: 'all' };
      const spread = this.eat('...');
      let field = this.field();
      let alias: string | undefined;
      // One colon separates an alias from the name, two start a cast: `title:name` against
      // `at::date`.
      if (this.match(/:(?!:)/y)) {
        alias = field.name;
        field = this.field();
      }
      // `!inner` and `!left` name the kind of join; the first other word is the hint that chooses
      // between relations.
      const hints: string[] = [];
      while (this.eat('!')) hints.push(this.name());
      if (this.eat('(')) {
        const read = emptyRead(this.eat(')') ? [] : this.selected());
        // For `e()` the closing bracket is already eaten. Otherwise there is at least one item, so
        // the length tells whether the bracket is still to come.
        if (read.select.length > 0) this.expect(')');
        const hint = hints.find((name) => name !== 'inner' && name !== 'left');
        const inner = hints.includes('inner');
        return { kind: 'embed', relation: field.name, hint, alias, inner, spread, read };
      }
      // Without a bracket this is a plain column, for which `...` and `!` have no meaning.
      if (spread || hints.length > 0) this.fail('"("');
      if (this.match(/\.(count|sum|avg|min|max)\(\)/y)) {
        throw refuse(400, 'PGRST123', 'Use of aggregate functions is not allowed');
      }
      // The type goes into the SQL without quotes, so this pattern sets what may stand there:
      // letters, digits, underscores and spaces, with `[]` at the end for arrays.
      const cast = this.eat('::')
        ? (this.match(/[a-z_][\w ]*(\[\])?/iy)?.[0] ?? this.fail('a type'))
        : undefined;
      return { kind: 'column', field, alias, cast };
    });
  }

  /** `(a.eq.1,or(b.is.null,not.and(…)))` */
  conditions(): Condition[] {
    this.expect('(');
    const conditions = this.list<Condition>(() => {
      // The lookahead for the bracket keeps a column called `or` usable: `or.eq.1` is a filter,
      // `or(…)` a group.
      const group = this.match(/(not\.)?(and|or)(?=\()/y);
      if (group) {
        return { kind: group[2] as 'and' | 'or', negated: Boolean(group[1]), conditions: this.conditions() };
      }
      const field = this.field();
      this.expect('.');
      return { kind: 'filter', field, ...this.operation(true) };
    });
    this.expect(')');
    return conditions;
  }

  /** `not.in.(1,2)`. Alone, a value is all that follows; in a group it ends at a comma or bracket. */
  operation(inGroup: boolean) {
    const negated = this.match(/not\./y) !== null;
    // Remembered so that an unknown operator is reported at its first letter, not behind it.
    const start = this.at;
    // Without a match, as for `id=eq` with no dot, the operator is empty and fails the check
    // below.
    const [, operator = '', each] = this.match(/([a-z]+)(?:\((any|all)\))?\./y) ?? [];
    if (!OPERATORS.includes(operator)) {
      this.at = start;
      this.fail(`an operator (${OPERATORS.join(', ')})`);
    }
    // `in` reads its bracketed list the same way inside and outside a group.
    const value = operator === 'in' ? this.values() : inGroup ? this.valueInGroup() : this.rest();
    if (operator === 'is' && !IS_VALUES.includes((value as string).toLowerCase())) {
      this.fail(`isVal: (${IS_VALUES.join(', ')})`);
    }
    return { negated, operator, each: each as 'any' | 'all' | undefined, value };
  }

  private rest(): string {
    const value = this.text.slice(this.at);
    this.at = this.text.length;
    return value;
  }

  private valueInGroup(): string {
    // An array such as `{x,"y)"}` is taken whole, as its commas and brackets belong to the value.
    // Nested braces don't match and are read like other text.
    const array = this.match(/\{(?:[^"{}]|"(?:[^"\\]|\\.)*")*\}/sy)?.[0];
    return array ?? this.value();
  }

  private value(): string {
    const start = this.at;
    const quoted = this.quoted();
    // Quotes fence a value only if a comma or bracket follows. `"a"b` is read again from its start
    // as plain text, quotes included.
    if (quoted !== undefined && /^[,)]/.test(this.text.slice(this.at))) return quoted;
    this.at = start;
    // The match may be empty, so `b.eq.` compares with the empty text.
    return this.match(/[^,)]*/sy)![0];
  }

  private values(): string[] {
    this.expect('(');
    // `in.()` is a valid list without values, whereas `list` would read one empty value.
    if (this.eat(')')) return [];
    const values = this.list(() => this.value());
    this.expect(')');
    return values;
  }
}
