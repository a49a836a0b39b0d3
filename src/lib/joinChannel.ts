type Channel<T> = {
  publish: (news: T) => void;
  subscribe: (listener: (news: T) => void) => unknown;
};

/** Hears what the others say on a channel; gives the way to speak there without hearing oneself. */
export function joinChannel<T>({ publish, subscribe }: Channel<T>, hear: (news: T) => void) {
  let isSpeaking = false;
  subscribe((news) => {
    if (!isSpeaking) hear(news);
  });
  return (news: T): void => {
    isSpeaking = true;
    try {
      publish(news);
    } finally {
      isSpeaking = false;
    }
  };
}
