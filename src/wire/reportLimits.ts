/** How much a page tells of itself at once, in events and errors. The server takes no more. Texts in characters. */
export const reportLimits = {
  sid: 64,
  release: 64,
  events: 20, // a request
  eventName: 64,
  eventProps: 800, // as JSON; the end of an online arcade match has the most, up to 640
  message: 300,
  stack: 2000,
  url: 200,
} as const;
