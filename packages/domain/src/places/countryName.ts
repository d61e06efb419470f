let names: Intl.DisplayNames | null | undefined;

const readNames = () => {
  try {
    return new Intl.DisplayNames(['ar'], { type: 'region', style: 'short' });
  } catch {
    // Some engines know no names of countries.
    return null;
  }
};

/** "سوريا" for "SY". */
export const countryName = (code: string): string => {
  names ??= readNames();
  try {
    return names?.of(code) ?? code;
  } catch {
    // The text hasn't the form of a country's code.
    return code;
  }
};
