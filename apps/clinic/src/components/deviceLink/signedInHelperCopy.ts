/*
 * Tells the reader of a signed-in device what to do on the other one. With a back camera, this
 * device scans a code that the other shows; without one, it shows the code itself. The button in
 * the quotation marks is taken from the actions of helperCopy, so a renamed label changes here as
 * well.
 */
import { forReader, type GenderedText, gendered, type ReaderGender } from '#/library/user/gendered';
import { byComputer, byPhone, byTablet, type DeviceKind } from './helperCopy';

/** What to do on another device, so that this one, which is signed in, can sign it in. */
export const signedInHelperPair = (kind: DeviceKind, hasBackCamera: boolean): GenderedText => {
  if (!hasBackCamera) {
    // A phone needs a second phone to scan its code, while a tablet or computer can rely on the
    // reader's own.
    const other = kind === 'phone' ? 'هاتف آخر' : 'هاتفك';
    return gendered(
      `على ${other}، افتح التطبيق أو العنوان التالي واختر «${byComputer.label}»، ثم امسح الرمز الذي يظهر هنا.`,
      `على ${other}، افتحي التطبيق أو العنوان التالي واختاري «${byComputer.label}»، ثم امسحي الرمز الذي يظهر هنا.`,
    );
  }
  return kind === 'phone'
    ? gendered(
        `على الكمبيوتر أو الجهاز اللوحي، افتح العنوان التالي واختر «${byPhone.label}»، ثم امسح الرمز الذي يظهر.`,
        `على الكمبيوتر أو الجهاز اللوحي، افتحي العنوان التالي واختاري «${byPhone.label}»، ثم امسحي الرمز الذي يظهر.`,
      )
    : gendered(
        `على هاتفك، افتح التطبيق واختر «${byTablet.label}»، ثم امسح الرمز الذي يظهر.`,
        `على هاتفك، افتحي التطبيق واختاري «${byTablet.label}»، ثم امسحي الرمز الذي يظهر.`,
      );
};

export const signedInHelperCopy = (kind: DeviceKind, hasBackCamera: boolean, gender: ReaderGender): string =>
  forReader(signedInHelperPair(kind, hasBackCamera), gender);
