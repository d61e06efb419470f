/** The notes, and below them a line for each detail that has no other place in a patient's record. */
export const joinNote = (notes: readonly string[], details: Readonly<Record<string, readonly string[]>>) =>
  [
    ...notes,
    Object.entries(details)
      .flatMap(([name, texts]) => texts.filter(Boolean).map((text) => `${name}: ${text}`))
      .join('\n'),
  ]
    .filter(Boolean)
    .join('\n\n') || undefined;
