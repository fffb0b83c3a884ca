// Runs FFmpeg once. Plain JavaScript, since Node's threads load no TypeScript.
import { closeSync, lstatSync, openSync, readSync, truncateSync, writeFileSync, writeSync } from 'node:fs';
import { join } from 'node:path';
import { parentPort, receiveMessageOnPort, workerData } from 'node:worker_threads';

const { engine, folder, args, frames, signal } = workerData;

// The package is written for a browser's worker and looks for these.
Object.assign(globalThis, { self: globalThis, location: { href: '' } });
const { default: createCore } = await import('@ffmpeg/core');
const core = await createCore({
  instantiateWasm(imports, receive) {
    const instance = new WebAssembly.Instance(engine, imports);
    receive(instance);
    return instance.exports;
  },
});
const { FS } = core;

/** It tells everything, whatever it is asked for. What went wrong stands at the end. */
const log = [];
core.setLogger(({ message }) => {
  log.push(message);
  if (log.length > 40) log.shift();
});

const pathOf = ({ name }) => join(folder, name);
const [folderMode, fileMode] = [0o40777, 0o100666];
const noSuchFile = 44;

function nodeFor(parent, name, mode) {
  return Object.assign(FS.createNode(parent, name, mode, 0), { node_ops: nodes, stream_ops: streams });
}

const nodes = {
  lookup(parent, name) {
    // No links: they could lead out of the folder.
    if (!lstatSync(join(folder, name), { throwIfNoEntry: false })?.isFile()) throw new FS.ErrnoError(noSuchFile);
    return nodeFor(parent, name, fileMode);
  },
  mknod(parent, name, mode) {
    writeFileSync(join(folder, name), '');
    return nodeFor(parent, name, mode);
  },
  getattr(node) {
    const isFolder = FS.isDir(node.mode);
    const { size, atime, mtime, ctime } = lstatSync(isFolder ? folder : pathOf(node));
    const rest = { dev: 1, ino: node.id, nlink: 1, uid: 0, gid: 0, rdev: 0, blksize: 4096 };
    return { ...rest, mode: node.mode, size, atime, mtime, ctime, blocks: Math.ceil(size / 4096) };
  },
  setattr(node, { size }) {
    if (size !== undefined) truncateSync(pathOf(node), size);
  },
};

const streams = {
  open(stream) {
    const isWritten = (stream.flags & 3) !== 0;
    stream.file = openSync(pathOf(stream.node), isWritten ? 'r+' : 'r');
  },
  close: ({ file }) => closeSync(file),
  read: ({ file }, into, offset, length, position) => readSync(file, into, offset, length, position),
  write: ({ file }, from, offset, length, position) => writeSync(file, from, offset, length, position),
  llseek({ position, node }, offset, whence) {
    const from = [0, position, whence === 2 ? nodes.getattr(node).size : 0];
    return from[whence] + offset;
  },
};

FS.mkdir('/folder');
FS.mount({ mount: () => nodeFor(null, '/', folderMode) }, {}, '/folder');
FS.chdir('/folder');

/** Waits until the next frame is drawn; after the last one comes an empty one. */
function nextFrame() {
  Atomics.store(signal, 0, 0);
  parentPort.postMessage('next');
  Atomics.wait(signal, 0, 0);
  return receiveMessageOnPort(frames).message;
}

let left = new Uint8Array();
const device = FS.makedev(64, 0);
FS.registerDevice(device, {
  open: () => undefined,
  read(_stream, into, offset, length) {
    if (left.length === 0) left = nextFrame();
    const part = left.subarray(0, length);
    into.set(part, offset);
    left = left.subarray(part.length);
    return part.length;
  },
});
FS.mkdev('/frames', device);

if (core.exec(...args) !== 0) throw new Error(log.join('\n'));
