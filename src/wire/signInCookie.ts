/** The cookie by which the page knows that the server can give a sign-in back. */
export const rememberedName = 'kestrova-remembered';

/** Where the page asks for it. */
export const returnPath = '/api/auth/return';
