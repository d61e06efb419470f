export type CaptchaProps = {
  siteKey: string;
  /** An address that the key was made for. */
  origin: string;
  /** Each token that the widget delivers; one that runs out is followed by another. */
  onToken: (token: string) => void;
};
