import type {Socket} from 'node:net';
import {Duplex} from 'node:stream';
// Node's own timers go on while a test replaces the global ones.
import {setTimeout} from 'node:timers';

/**
 * The server's end of a line on which everything takes this long in each direction, an end or a break as well. Timers of
 * one length run out in their order. What is on its way does not hold up what follows.
 */
export function farEndOf(near: Socket, lineMs: number): Duplex {
  const later = (arrive: () => unknown) => setTimeout(arrive, lineMs);
  const far = new Duplex({
    read() {},
    write(bytes, _encoding, done) {
      later(() => near.write(bytes));
      done();
    },
    final: (done) => later(() => near.end(() => done())),
    destroy(error, done) {
      later(() => near.destroy());
      done(error);
    },
  });
  near.on('data', (bytes) => later(() => far.push(bytes)));
  near.on('end', () => later(() => far.push(null)));
  near.on('error', () => near.destroy());
  near.on('close', () => later(() => far.destroy()));
  return far;
}
