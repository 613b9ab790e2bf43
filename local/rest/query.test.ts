/*
 * Checks the query string parser without a database. Accepted texts are parsed, printed as one
 * line and compared with the expected line; malformed ones must end in a `Refusal`. The printers
 * follow the shape of the tree: `readText` hands its parts to the others, and an embed leads back
 * to it with its own read.
 */
import { Refusal } from '../http';
import { type Condition, parseQuery, type Read, type Selected } from './query';

/** The tree in one line, to compare at a glance. */
const fieldText = (field: { name: string; path: { key: string; asText: boolean }[] }) =>
  field.name + field.path.map(({ key, asText }) => `${asText ? '->>' : '->'}${key}`).join('');

/**
 * Values are printed as JSON, which tells a list from a string and a comma inside a value from one
 * between two values.
 */
const conditionText = (condition: Condition): string => {
  const not = condition.negated ? 'not ' : '';
  if (condition.kind !== 'filter') {
    return `${not}${condition.kind}[${condition.conditions.map(conditionText).join('; ')}]`;
  }
  const { field, operator, each, value } = condition;
  return `${not}${fieldText(field)} ${operator}${each ? ` ${each}` : ''} ${JSON.stringify(value)}`;
};

/**
 * The marks stand in a fixed order, whatever their order in the query. Names appear without
 * quotes, so `"odd, name"` prints as `odd, name`.
 */
const selectedText = (item: Selected): string => {
  if (item.kind === 'all') return '*';
  const as = item.alias ? ` as ${item.alias}` : '';
  if (item.kind === 'column') return `${fieldText(item.field)}${item.cast ? `::${item.cast}` : ''}${as}`;
  const { relation, hint, inner, spread, read } = item;
  const kind = [inner && 'inner ', spread && 'spread ', hint && `${hint} `].filter(Boolean).join('');
  return `${kind}${relation}${as}{${readText(read)}}`;
};

/**
 * Parts that are absent leave no trace. The limit is compared with `undefined`, so that a limit of
 * 0 would still be printed.
 */
function readText({ select, where, order, limit, offset }: Read): string {
  return [
    select.map(selectedText).join(', '),
    where.length > 0 && `where ${where.map(conditionText).join(' & ')}`,
    order.length > 0 &&
      `by ${order
        .map(
          ({ relation, field, descending, nulls }) =>
            `${relation ? `${relation}.` : ''}${fieldText(field)}${descending ? ' down' : ''}${nulls ? ` nulls ${nulls}` : ''}`,
        )
        .join(', ')}`,
    limit !== undefined && `limit ${limit}`,
    offset !== undefined && `offset ${offset}`,
  ]
    .filter(Boolean)
    .join(' ');
}

// Query string on the left, printed tree on the right. Note the pair about quotes:
// `name=eq."quoted"` keeps them, because a value standing alone is taken as it is, while
// `e.eq."f,g"` inside a group loses them, because there they fence off the comma.
test.each([
  ['', '*'],
  ['select=id,title:name,at::date', 'id, name as title, at::date'],
  ['select=settings->a->>b,"odd, name"', 'settings->a->>b, odd, name'],
  [
    'select=*,owner:profiles!notes_owner_fkey!inner(name)',
    '*, inner notes_owner_fkey profiles as owner{name}',
  ],
  ['select=id,a(b(*),...c(d)),e()', 'id, a{b{*}, spread c{d}}, e{}'],
  ['name=eq.a,b.(c)', '* where name eq "a,b.(c)"'],
  ['name=eq."quoted"', '* where name eq "\\"quoted\\""'],
  ['id=not.in.(1,"a,b","c\\"d")', '* where not id in ["1","a,b","c\\"d"]'],
  ['id=in.()', '* where id in []'],
  ['name=like(any).{a*,b*}', '* where name like any "{a*,b*}"'],
  ['data->>a=is.null&b=not.is.true', '* where data->>a is "null" & not b is "true"'],
  [
    'or=(a.eq.1,and(b.gt.2,not.or(c.is.null,d.in.(3,4))),tags.cs.{x,"y)"},e.eq."f,g")',
    '* where or[a eq "1"; and[b gt "2"; not or[c is "null"; d in ["3","4"]]]; tags cs "{x,\\"y)\\"}"; e eq "f,g"]',
  ],
  ['not.and=(a.eq.1,b.eq.)', '* where not and[a eq "1"; b eq ""]'],
  [
    'select=o:owner(name)&o.name=eq.Ada&o.or=(a.eq.1,b.eq.2)&o.order=name.desc&o.limit=3',
    'owner as o{name where name eq "Ada" & or[a eq "1"; b eq "2"] by name down limit 3}',
  ],
  ['select=a(b(c))&a.b.c=eq.1', 'a{b{c where c eq "1"}}'],
  [
    'order=at.desc.nullslast,name,owner(name).asc&limit=10&offset=5',
    '* by at down nulls last, name, owner.name limit 10 offset 5',
  ],
])('%s', (text, expected) => {
  expect(readText(parseQuery(new URLSearchParams(text)).read)).toBe(expected);
});

// The errors sit in keys as well as values. Some show up only at the end: `select=a)` reads the
// name `a` and fails on the bracket left over.
test.each([
  'select=id,,name',
  'select=a(b',
  'select=a)',
  'select=...a',
  'select=id::',
  'id=1',
  'id=eq',
  'id=frobs.1',
  'id=is.maybe',
  'id=in.1',
  'id=in.(1',
  'or=a.eq.1',
  'or=(a.eq.1',
  'or=(a)',
  'or=()',
  'order=name.sideways',
  'order=',
  'limit=ten',
  'offset=-1',
  'a..b=eq.1',
])('refuses %s', (text) => {
  // The class is checked, so a stray `TypeError` from the parser would fail the test.
  expect(() => parseQuery(new URLSearchParams(text))).toThrow(Refusal);
});
