/** A browser's download: where it goes is between the user and the browser. */
export const download = (address: string, fileName: string): void => {
  const link = Object.assign(document.createElement('a'), { href: address, download: fileName });
  document.body.append(link);
  link.click();
  link.remove();
};
