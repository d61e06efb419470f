/** The code that an answer stores for an option, made from the option's text. */
export const codeOfOption = (display: string) => display.toLowerCase().replace(/\s+/g, '-');
