export type Labels = Readonly<Record<string, string>>;

/** The label of a value, or the value itself if a newer server knows more of them than this application. */
export const labelOf = (labels: Labels, value: string): string => labels[value] ?? value;
