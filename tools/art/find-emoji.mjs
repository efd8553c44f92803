// Searches the emoji set: node tools/art/find-emoji.mjs WORD...   (no word lists everything)
import { loadEmoji } from './emoji.mjs';

const words = process.argv.slice(2).map((word) => word.toLowerCase());
const found = loadEmoji().filter((emoji) => {
  const text = `${emoji.name} ${emoji.character} ${emoji.group.toLowerCase()}`;
  return words.every((word) => text.includes(word));
});
for (const emoji of found) console.log(`emoji:${emoji.name}  ${emoji.character}  (${emoji.group})`);
if (found.length === 0) {
  console.error(`No picture matches "${words.join(' ')}".`);
  process.exitCode = 1;
}
