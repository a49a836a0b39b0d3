export type PageRequest = {
  url?: string;
  isTopFrame?: boolean;
  hasTargetFrame?: boolean;
  mainDocumentURL?: string;
};

export type PaymentPageProps = {
  url: string;
  isAllowed: (request: PageRequest) => boolean;
  /** What a page posted, and the page's address. */
  onMessage: (text: string, from: string) => void;
  onLoadError: () => void;
  onHttpError: () => void;
};
