/*
 * Builds SQL for reading, counting, writing and calling routines from the parsed query and the
 * catalogue; running it is left to the caller. One `Statement` numbers the parameters of its parts
 * in the order they are built, so a text is valid only with the `parameters` of the same instance.
 * A `Source` tells where rows come from and by which alias their columns are addressed. Reading an
 * embed leads back to `read` with a new source, which turns the nesting of the query into nested
 * lateral joins.
 */
import { type Catalogue, findRelation, type Relation, type Routine, type Table } from './catalogue';
import { refuse } from './errors';
import { type Condition, type Embed, embedNamed, type Field, findEmbed, type Read } from './query';

/** Longer lists are cut, as by the hosted service's setting. */
const MAX_ROWS = 10_000;

/**
 * `is` and `in` aren't listed, because `condition` writes them in forms of their own.
 */
const COMPARISONS: Record<string, string> = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
  like: 'like',
  ilike: 'ilike',
  match: '~',
  imatch: '~*',
  isdistinct: 'is distinct from',
  cs: '@>',
  cd: '<@',
  ov: '&&',
  sl: '<<',
  sr: '>>',
  nxl: '&<',
  nxr: '&>',
  adj: '-|-',
};

/** What is read from: an item of a `from` list with the name it goes by, and its table if it holds rows of one. */
type Source = { from: string; alias: string; table: Table | null };

/**
 * Doubles quotes inside the name, `a"b` to `"a""b"`. Quoting also keeps upper case and reserved
 * words as they are.
 */
const quoteName = (name: string) => `"${name.replaceAll('"', '""')}"`;
const inPublic = (name: string) => `"public".${quoteName(name)}`;
const column = (alias: string, name: string) => `${quoteName(alias)}.${quoteName(name)}`;

/**
 * Puts together one statement. Whatever comes from outside enters it as a parameter, as a quoted name, or as one
 * of the words known here.
 */
export class Statement {
  /**
   * The place in this list is the number in the text: the first entry is `$1`. Entries must not be
   * removed or reordered.
   */
  readonly parameters: string[] = [];
  private aliases = 0;

  constructor(private readonly catalogue: Catalogue) {}

  private value(text: string): string {
    this.parameters.push(text);
    return `$${this.parameters.length}`;
  }

  /**
   * The running number keeps a table apart from itself when it is embedded twice or within itself:
   * `notes_1`, `notes_2`.
   */
  private newAlias = (name: string) => `${name}_${++this.aliases}`;

  tableSource = (table: Table): Source => ({ from: inPublic(table.name), alias: table.name, table });

  /** One row made of this JSON, as if it stood in the table. */
  rowSource = (table: Table, row: string): Source => ({
    from: `json_populate_record(null::${inPublic(table.name)}, ${this.value(row)})`,
    alias: table.name,
    table,
  });

  /** `select … from … where … order by … limit …`, with an output column for each embed. */
  read(read: Read, source: Source, joined: string[] = [], oneRow = false): string {
    const outputs: string[] = [];
    const joins: string[] = [];
    // For each embed the SQL that tells whether it has rows. The select list must be worked
    // through before the conditions, since filters such as `owner=not.is.null` look here.
    const presence = new Map<Embed, string>();
    for (const item of read.select) {
      if (item.kind === 'all') outputs.push(`${quoteName(source.alias)}.*`);
      else if (item.kind === 'column') {
        const { field, alias, cast } = item;
        const value = this.field(field, source);
        // Without an alias a JSON path is named by its last key that isn't an index:
        // `data->tags->0` becomes `tags`, `data->0` becomes `data`.
        const name = alias ?? field.path.findLast(({ key }) => !/^\d+$/.test(key))?.key ?? field.name;
        outputs.push(`${cast ? `cast(${value} as ${cast})` : value} as ${quoteName(name)}`);
      } else {
        const related = this.embed(item, source);
        joins.push(related.join);
        presence.set(item, related.present);
        // `owner()` shows nothing but is joined all the same, so it can be filtered on or, with
        // `!inner`, leave rows out.
        if (item.read.select.length > 0) outputs.push(related.output);
      }
    }
    // The ties to the outer row come first, then the query's own filters; both must hold.
    const conditions = [
      ...joined,
      ...read.where.map((condition) => this.condition(condition, read, source, presence)),
    ];
    // Ordering by a relation requires that it is embedded; `embedNamed` refuses it otherwise.
    const order = read.order.map(({ relation, field, descending, nulls }) => {
      const value = relation
        ? this.relatedValue(embedNamed(read, relation), field, source)
        : this.field(field, source);
      return `${value}${descending ? ' desc' : ''}${nulls ? ` nulls ${nulls}` : ''}`;
    });
    // An empty select list gets a constant, so that a row still has something in it. The smaller
    // limit wins: a wish for 50000 rows gives 10000, one for 10 gives 10. An offset of 0 is left
    // out, as it changes nothing.
    return [
      `select ${outputs.join(', ') || '1 as "row"'} from ${source.from} as ${quoteName(source.alias)}`,
      ...joins,
      conditions.length > 0 && `where ${conditions.join(' and ')}`,
      order.length > 0 && `order by ${order.join(', ')}`,
      // A limit would keep the planner from joining single related rows in one go.
      !oneRow && `limit ${Math.min(read.limit ?? MAX_ROWS, MAX_ROWS)}`,
      read.offset && `offset ${read.offset}`,
    ]
      .filter(Boolean)
      .join(' ');
  }

  /** How many rows there are without paging. */
  count(read: Read, source: Source): string {
    const presence = new Map<Embed, string>();
    const joins: string[] = [];
    for (const item of read.select) {
      // Other embeds are left joins that add one row at most to each outer row, so they can't
      // change the count. Those needed are an inner join, which drops rows, and one whose name a
      // filter uses, which has to be joined before it can be tested.
      if (item.kind !== 'embed' || !(item.inner || mentions(read.where, item.alias ?? item.relation)))
        continue;
      const related = this.embed(item, source);
      joins.push(related.join);
      presence.set(item, related.present);
    }
    const conditions = read.where.map((condition) => this.condition(condition, read, source, presence));
    const where = conditions.length > 0 ? ` where ${conditions.join(' and ')}` : '';
    return `select count(*) from ${source.from} as ${quoteName(source.alias)} ${joins.join(' ')}${where}`;
  }

  /**
   * Gives three pieces: the join, the output column and the test whether related rows exist.
   * `read` and `count` take from them what they need.
   */
  private embed(embed: Embed, source: Source) {
    const relation = this.relation(embed, source);
    const { from, alias, joined } = this.related(relation, source);
    const rows = this.read(embed.read, { from, alias, table: relation.target }, joined, relation.toOne);
    const name = quoteName(embed.alias ?? embed.relation);
    const row = quoteName(this.newAlias(`${source.alias}_${relation.target.name}`));
    const join = embed.inner ? 'join' : 'left join';
    // The test for presence is `is distinct from null`, because in SQL `is not null` holds for a
    // row only if all of its columns are filled, and a related row with one empty column would
    // pass as missing.
    if (relation.toOne) {
      return {
        join: `${join} lateral (${rows}) as ${row} on true`,
        output: embed.spread ? `${row}.*` : `row_to_json(${row}.*) as ${name}`,
        present: `${row} is distinct from null`,
      };
    }
    // Many rows can't put their columns beside those of one outer row.
    if (embed.spread) {
      throw refuse(
        400,
        'PGRST119',
        `A spread operation on '${embed.relation}' is not possible`,
        `'${source.alias}' and '${embed.relation}' do not form a many-to-one or one-to-one relationship`,
      );
    }
    // `json_agg` over no rows gives null, which serves as the sign of absence and is shown as
    // `[]`. The aggregate itself yields one row in any case, so an inner join `on true` would drop
    // nothing; that's why the test goes into its join condition.
    const present = `${row}."rows" is not null`;
    return {
      join: `${join} lateral (select json_agg("r".*) as "rows" from (${rows}) as "r") as ${row} on ${embed.inner ? present : true}`,
      output: `coalesce(${row}."rows", '[]') as ${name}`,
      present,
    };
  }

  private relation(embed: Embed, source: Source): Relation {
    // A routine that returns a bare value has no table, hence no foreign keys to follow.
    if (source.table) return findRelation(this.catalogue, source.table, embed);
    const searched = `'${source.alias}' and '${embed.relation}'`;
    throw refuse(400, 'PGRST200', `Could not find a relationship between ${searched} in the schema cache`);
  }

  /** The related table under a name of its own, tied to the row it belongs to. */
  private related({ target, columns, between }: Relation, source: Source) {
    const alias = this.newAlias(target.name);
    // A direct relation needs only its key columns compared. The pairs name the outer row's column
    // first, then the related one.
    if (!between) {
      const joined = columns.map(
        ([own, others]) => `${column(alias, others)} = ${column(source.alias, own)}`,
      );
      return { from: inPublic(target.name), alias, joined };
    }
    // For many-to-many the table between joins in under its own alias: one set of conditions ties
    // it to the outer row, the other ties the target to it.
    const middle = this.newAlias(between.table);
    // The target stands last and without an alias, because callers append `as` and the alias to
    // the whole text.
    return {
      from: `${inPublic(between.table)} as ${quoteName(middle)} cross join ${inPublic(target.name)}`,
      alias,
      joined: [
        ...columns.map(([own, others]) => `${column(middle, others)} = ${column(source.alias, own)}`),
        ...between.columns.map(([own, others]) => `${column(alias, others)} = ${column(middle, own)}`),
      ],
    };
  }

  /** A column of a related row to order by, whether the embed shows it or not. */
  private relatedValue(embed: Embed, field: Field, source: Source): string {
    // Builds a subquery of its own instead of using the embed's join, whose output has just the
    // selected columns.
    const relation = this.relation(embed, source);
    // A subquery used as a value may yield one row at most, so a relation to many can't be ordered
    // by.
    if (!relation.toOne) {
      throw refuse(
        400,
        'PGRST118',
        `A related order on '${embed.relation}' is not possible`,
        `'${source.alias}' and '${embed.relation}' do not form a many-to-one or one-to-one relationship`,
      );
    }
    const { from, alias, joined } = this.related(relation, source);
    const value = this.field(field, { from, alias, table: relation.target });
    return `(select ${value} from ${from} as ${quoteName(alias)} where ${joined.join(' and ')})`;
  }

  private field({ name, path }: Field, { alias, table }: Source): string {
    const own = column(alias, name);
    if (path.length === 0) return own;
    // A `json` or `jsonb` column takes arrows directly. Others, such as arrays, are converted
    // first, and so is a column whose type isn't known because the source has no table.
    const isJson = table?.columns[name]?.startsWith('json');
    const steps = path.map(({ key, asText }) => {
      // A whole number stays bare and counts as an array index, from the end if negative; other
      // keys become quoted text with inner quotes doubled.
      const step = /^-?\d+$/.test(key) ? key : `'${key.replaceAll("'", "''")}'`;
      return `${asText ? '->>' : '->'}${step}`;
    });
    return `(${isJson ? own : `to_jsonb(${own})`}${steps.join('')})`;
  }

  private condition(
    condition: Condition,
    read: Read,
    source: Source,
    presence: Map<Embed, string> = new Map(),
  ): string {
    // The negation stands before brackets around the whole condition, so it covers all parts of a
    // group.
    const not = condition.negated ? 'not ' : '';
    if (condition.kind !== 'filter') {
      const parts = condition.conditions.map((part) => this.condition(part, read, source, presence));
      return `${not}(${parts.join(` ${condition.kind} `)})`;
    }
    const { field, operator, each, value } = condition;
    // `is` on the name of a joined embed asks whether it has rows, not for a column.
    // `owner=not.is.null` becomes a double negation around the presence test and keeps the rows
    // that have an owner.
    const embed = operator === 'is' ? findEmbed(read, field.name) : undefined;
    const present = embed && presence.get(embed);
    if (present) return `${not}(${value === 'not_null' ? '' : 'not '}${present})`;
    const own = this.field(field, source);
    // The word enters the text directly, which relies on the parser letting through just its fixed
    // list. `not_null` becomes `not null`.
    if (operator === 'is') return `${not}(${own} is ${(value as string).replace('_', ' ')})`;
    // The whole list is one array parameter, however long. An empty one matches no row.
    if (Array.isArray(value)) return `${not}(${own} = any (${this.value(arrayLiteral(value))}))`;
    // `*` is the wildcard of the query string for `like` and `ilike`. With `any` the braces stay
    // in place: `{a*,b*}` becomes the array `{a%,b%}`.
    const given = this.value(operator.endsWith('like') ? value.replaceAll('*', '%') : value);
    return `${not}(${own} ${COMPARISONS[operator]} ${each ? `${each} (${given})` : given})`;
  }

  /** Conditions of an update or delete, which the hosted service wants on each. */
  private where(verb: string, read: Read, table: Table): string {
    // Without conditions the statement would reach every row of the table, so it is refused before
    // any SQL exists.
    if (read.where.length === 0) throw refuse(400, '21000', `${verb} requires a WHERE clause`);
    return read.where
      .map((condition) => this.condition(condition, read, this.tableSource(table)))
      .join(' and ');
  }

  insert(
    table: Table,
    body: string,
    columns: string[],
    conflict: Conflict | null,
    returning: string,
  ): string {
    const names = columns.map(quoteName).join(', ');
    const rows = this.rows(table, body, columns, 'json_to_recordset');
    // `default values` stands in where no columns are named, since SQL has no empty column list.
    const values =
      columns.length > 0
        ? `(${names}) select ${columns.map((name) => column('_body', name)).join(', ')} from ${rows}`
        : 'default values';
    return `insert into ${inPublic(table.name)} ${values}${conflict ? onConflict(conflict, columns) : ''} returning ${returning}`;
  }

  update(table: Table, body: string, columns: string[], read: Read, returning: string): string {
    // The conditions are built first, though they stand last in the text: with `id=eq.5` the `5`
    // is `$1` and the body `$2`. The numbers tie them, so the order in the text doesn't matter.
    const where = this.where('UPDATE', read, table);
    // The name on the left must stand without its table, as SQL wants it in `set`.
    const sets = columns.map((name) => `${quoteName(name)} = ${column('_body', name)}`).join(', ');
    const row = this.rows(table, body, columns, 'json_to_record');
    return `update ${inPublic(table.name)} set ${sets} from ${row} where ${where} returning ${returning}`;
  }

  delete(table: Table, read: Read, returning: string): string {
    return `delete from ${inPublic(table.name)} where ${this.where('DELETE', read, table)} returning ${returning}`;
  }

  private rows(table: Table, body: string, columns: string[], reader: string): string {
    // No columns, no source: the body isn't added as a parameter, which nothing would refer to.
    if (columns.length === 0) return '';
    // Lists the columns with their types from the catalogue, as in `_body ("id" integer)`, so the
    // database converts the JSON values. A name the table lacks is refused here.
    const typed = columns.map((name) => {
      // `hasOwn` keeps names like `constructor` from being found on the object's prototype.
      const type = Object.hasOwn(table.columns, name) && table.columns[name];
      if (type) return `${quoteName(name)} ${type}`;
      throw refuse(
        400,
        'PGRST204',
        `Could not find the '${name}' column of '${table.name}' in the schema cache`,
      );
    });
    return `${reader}(${this.value(body)}) as _body (${typed.join(', ')})`;
  }

  /** A call with the arguments that the body names, to be read from like a table. */
  call(routine: Routine, body: string, given: string[]): Source {
    // Arguments that weren't given are left out of the call, so their defaults apply. The rest are
    // passed by name.
    const wanted = routine.arguments.filter(({ name }) => given.includes(name));
    const values = wanted.map(({ name }) => `${quoteName(name)} => ${column('_body', name)}`).join(', ');
    const call = `${inPublic(routine.name)}(${values})`;
    const typed = wanted.map(({ name, type }) => `${quoteName(name)} ${type}`).join(', ');
    // Empty without arguments; then the body is no parameter and the routine is called on its own.
    const record = typed && `json_to_record(${this.value(body)}) as _body (${typed})`;
    const table = (routine.table && this.catalogue.tables.get(routine.table)) || null;
    if (routine.returnsRows) {
      // `lateral` lets the call see the columns of `_body` to its left. The call stands last, so
      // the alias appended by `read` names the routine's rows.
      return { from: record ? `${record} cross join lateral ${call}` : call, alias: routine.name, table };
    }
    // A bare value is wrapped as a column `value`, so it can be read like a row.
    const from = `(select ${call} as "value"${record && ` from ${record}`})`;
    return { from, alias: routine.name, table: null };
  }
}

type Conflict = { columns: string[]; ignore: boolean };

/** Merged rows are counted, since an upsert that made no new row answers with another status. */
function onConflict({ columns, ignore }: Conflict, written: string[]): string {
  // Without columns to conflict on, as for a table with no primary key, merging comes down to a
  // plain insert.
  if (columns.length === 0) return ignore ? ' on conflict do nothing' : '';
  const target = ` on conflict (${columns.map(quoteName).join(', ')})`;
  // Merging with nothing to set would give an empty `set`, so the existing row is left alone.
  if (ignore || written.length === 0) return `${target} do nothing`;
  const sets = written.map((name) => `${quoteName(name)} = excluded.${quoteName(name)}`).join(', ');
  // Reads the number of rows merged so far; `true` makes a setting that doesn't exist null instead
  // of an error. Null and empty text both count as 0, so the first merged row gives 1 and the
  // second 2.
  const count = `coalesce(nullif(current_setting('response.merged', true), ''), '0')::int + 1`;
  // The condition is there for its effect: `set_config` stores the new number and returns it,
  // which is never empty, so no row is held back. Its last argument limits the setting to the
  // transaction.
  return `${target} do update set ${sets} where set_config('response.merged', (${count})::text, true) <> ''`;
}

/** The columns of written rows that reading them back needs; the writer must be allowed to see these. */
export function columnsRead(read: Read, table: Table, catalogue: Catalogue): string {
  const names = new Set<string>();
  for (const item of read.select) {
    // Of the table alone: what was sent has columns of the same names.
    if (item.kind === 'all') return `${quoteName(table.name)}.*`;
    if (item.kind === 'column') names.add(item.field.name);
    else for (const [own] of findRelation(catalogue, table, item).columns) names.add(own);
  }
  // Sorting needs its columns even if they aren't selected. Those of a related row are reached
  // through the embed's key columns, collected above.
  for (const { relation, field } of read.order) if (!relation) names.add(field.name);
  // A `returning` list can't be empty, hence the constant when no column is needed.
  return [...names].map((name) => column(table.name, name)).join(', ') || '1';
}

/**
 * Quotes each value, so commas and braces stay part of it and the word `null` stays text. Quotes
 * and backslashes get a backslash: `a"b` becomes `"a\"b"`.
 */
const arrayLiteral = (values: string[]) =>
  `{${values.map((value) => `"${value.replace(/["\\]/g, '\\$&')}"`).join(',')}}`;

/**
 * Looks into nested groups too, as `or=(owner.is.null,id.eq.1)` needs the embed just as a plain
 * filter does.
 */
const mentions = (conditions: Condition[], name: string): boolean =>
  conditions.some((condition) =>
    condition.kind === 'filter' ? condition.field.name === name : mentions(condition.conditions, name),
  );
