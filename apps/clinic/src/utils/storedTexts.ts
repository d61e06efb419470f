type Texts<Name extends string> = { readonly [Text in Name]?: string | null };

/**
 * Typed texts as they are stored: without blanks around them, and null where nothing is left. What is missing stays
 * missing, and is not written.
 *
 *     storedTexts({ name: ' مخبر النور ', notes: '' }, ['name', 'notes', 'email']) // { name: 'مخبر النور', notes: null }
 */
export const storedTexts = <Name extends string>(values: Texts<Name>, names: readonly Name[]): Texts<Name> =>
  Object.fromEntries(
    names.flatMap((name) => (values[name] === undefined ? [] : [[name, values[name]?.trim() || null]])),
  ) as Texts<Name>;
