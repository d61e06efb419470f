/** `{{name}}`, with or without blanks inside the braces. */
const PLACEHOLDER = /\{\{\s*([A-Za-z0-9_]+)\s*\}\}/g;

/** Fills the placeholders; those without a value stay as they are. */
export const renderTemplateText = (template: string, values: Readonly<Record<string, unknown>>): string =>
  template.replace(PLACEHOLDER, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? placeholder) : placeholder,
  );

/** The names in the order in which they stand, repeated ones too. */
export const templatePlaceholders = (template: string): string[] =>
  Array.from(template.matchAll(PLACEHOLDER), ([, name]) => name as string);
