/** What the items of a list are called: `reminders[0]`, and `reminders[0].remind_at` within one. */
type ItemName<List extends string, Value> = Value extends readonly (infer Item)[]
  ? `${List}[${number}]` | `${List}[${number}].${keyof Item & string}`
  : never;

/**
 * The names of a form's values. `NoInfer` lets nobody leave out whose values they are: TypeScript would make up some
 * that have the given name.
 */
export type FieldName<Values> = NoInfer<
  string & { [Name in keyof Values]-?: Name | ItemName<Name & string, NonNullable<Values[Name]>> }[keyof Values]
>;
