/** The names of a list's items, `reminders[0]`, and of their values, `reminders[0].remind_at`. */
type ItemName<List extends string, Value> = Value extends readonly (infer Item)[]
  ? `${List}[${number}]` | `${List}[${number}].${keyof Item & string}`
  : never;

/**
 * The names of a form's values. `NoInfer` makes `Values` a required type parameter: otherwise TypeScript would infer a
 * type that has the given name.
 */
export type FieldName<Values> = NoInfer<
  string & { [Name in keyof Values]-?: Name | ItemName<Name & string, NonNullable<Values[Name]>> }[keyof Values]
>;
