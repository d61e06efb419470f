/** Tells the parts of a text from the signs above them that say how they are read. */
export const createTextFilter = () => {
  let isReading = true;
  return (name: string, isEnd: boolean) => {
    if (name === 'rPh') isReading = isEnd;
    return isReading && !isEnd && name === 't';
  };
};
