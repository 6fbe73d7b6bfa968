import type {Socket} from 'node:net';
// Node's own clock and timers go on while a test replaces the global ones.
import {performance} from 'node:perf_hooks';
import {Duplex} from 'node:stream';
import {setTimeout} from 'node:timers';
import {setTimeout as pause} from 'node:timers/promises';

/** What the line carries in this time is a packet. At 300 kbit/s it has 1500 bytes. */
const PACKET_MS = 40;

/** A connection to the server. What it hands out of the app's own files takes none of the line's width. */
export type FarEnd = Duplex & {isHandingOutPage?: boolean};

/**
 * A line that all connections of a server share. Everything takes `ms` in each direction, an end or a break as well,
 * and what is on its way does not hold up what follows. Only `kbit` fit in each second and direction.
 */
export function createLine(ms: number, kbit: number): (near: Socket) => FarEnd {
  // Timers of one length run out in their order.
  const later = (arrive: () => unknown) => setTimeout(arrive, ms);
  const [carryUp, carryDown] = [createWire(kbit), createWire(kbit)];

  return (near) => {
    const far: FarEnd = new Duplex({
      read() {},
      write(bytes, _encoding, done) {
        const arrive = (packet: Buffer) => later(() => near.write(packet));
        if (far.isHandingOutPage) {
          arrive(bytes);
          done();
        } else {
          carryDown(bytes, arrive).then(() => done(), done);
        }
      },
      final: (done) => later(() => near.end(() => done())),
      destroy(error, done) {
        later(() => near.destroy());
        done(error);
      },
    });
    near.on('data', async (bytes) => {
      near.pause();
      await carryUp(bytes, (packet) => later(() => far.push(packet)));
      near.resume();
    });
    near.on('end', () => later(() => far.push(null)));
    near.on('error', () => near.destroy());
    near.on('close', () => later(() => far.destroy()));
    return far;
  };
}

/**
 * One direction of the line. Each connection hands over its next packet once its last one has left, so that they take
 * turns.
 */
function createWire(kbit: number) {
  const packetSize = (kbit / 8) * PACKET_MS;
  let freeAt = 0;
  return async (bytes: Buffer, send: (packet: Buffer) => void) => {
    for (let start = 0; start < bytes.length; start += packetSize) {
      const packet = bytes.subarray(start, start + packetSize);
      const now = performance.now();
      freeAt = Math.max(freeAt, now) + (packet.length * 8) / kbit;
      if (freeAt > now) {
        await pause(freeAt - now);
      }
      send(packet);
    }
  };
}
