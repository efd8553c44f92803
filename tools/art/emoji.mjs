// The installed emoji set: finds a picture by name, by character or by code point.
import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

const modules = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '../../node_modules');
const pictures = path.join(modules, '@lobehub/fluent-emoji-3d/assets');
const names = path.join(modules, 'unicode-emoji-json/data-by-emoji.json');

const plain = (text) => text.toLowerCase().replace(/[^a-z0-9]+/g, '_').replace(/^_|_$/g, '');
const codeOf = (character) => [...character].map((c) => c.codePointAt(0).toString(16)).join('-');

// Every emoji that has a picture: { name, character, group, file }.
export function loadEmoji() {
  if (!fs.existsSync(pictures) || !fs.existsSync(names)) {
    throw new Error('the emoji set is not installed: run "npm ci" first');
  }
  const files = new Set(fs.readdirSync(pictures));
  const withPicture = [];
  for (const [character, about] of Object.entries(JSON.parse(fs.readFileSync(names, 'utf8')))) {
    const code = codeOf(character);
    const short = code.replaceAll('-fe0f', '');
    const file = [code, short, `${short}-fe0f`].map((c) => `${c}.webp`).find((f) => files.has(f));
    if (file) withPicture.push({ name: about.slug, character, group: about.group, file: path.join(pictures, file) });
  }
  return withPicture;
}

export function indexEmoji() {
  const index = new Map();
  for (const emoji of loadEmoji()) {
    index.set(emoji.name, emoji.file);
    index.set(emoji.character, emoji.file);
    index.set(path.basename(emoji.file, '.webp'), emoji.file);
  }
  return { find: (name) => index.get(name) ?? index.get(name.toLowerCase()) ?? index.get(plain(name)) };
}
