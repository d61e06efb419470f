/** Below the notes, a line for each further detail: what has a place nowhere else is not lost. */
export const joinNote = (notes: readonly string[], details: Readonly<Record<string, readonly string[]>>) =>
  [
    ...notes,
    Object.entries(details)
      .flatMap(([name, texts]) => texts.filter(Boolean).map((text) => `${name}: ${text}`))
      .join('\n'),
  ]
    .filter(Boolean)
    .join('\n\n') || undefined;
