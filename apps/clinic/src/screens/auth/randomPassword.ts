const LETTERS = '0123456789abcdefghijklmnopqrstuvwxyz';
const LENGTH = 16;
/** Bytes from here on are skipped: they would make some letters likelier than others. */
const FAIR = 256 - (256 % LETTERS.length);

/** The password of an account whose owner signs in by phone, and never learns it. */
export const randomPassword = () => {
  let password = '';
  while (password.length < LENGTH) {
    for (const byte of crypto.getRandomValues(new Uint8Array(LENGTH))) {
      if (byte < FAIR && password.length < LENGTH) password += LETTERS[byte % LETTERS.length];
    }
  }
  return password;
};
