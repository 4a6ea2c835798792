// Reads and sends the files of the built site, and does nothing else.
import { readFile } from 'node:fs';
import { createServer } from 'node:http';

createServer(({ url }, reply) => {
  readFile(`dist/site${url}`, (error, bytes) => {
    reply.writeHead(error ? 404 : 200, { 'content-length': bytes?.length ?? 0 });
    reply.end(bytes);
  });
}).listen(Number(process.env.PORT), process.env.HOST);
