import { existsSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

export default defineConfig({
  root: 'client',
  plugins: [arabicWithItsScreens(), react(), tailwindcss()],
  build: {
    outDir: '../dist/client',
    emptyOutDir: true,
    target: 'es2022',
    // What the till loads first is held to its budget by a test.
    chunkSizeWarningLimit: 1000,
  },
  server: {
    port: 5173,
    proxy: { '/api': `http://127.0.0.1:${process.env.PORT || 3000}` },
  },
});

/**
 * The Arabic of client/till/ is client/i18n/ar/till.ts. Whichever page uses a module of that folder gets
 * the texts with it: the till loads no other area's, and no page can forget one.
 */
function arabicWithItsScreens(): Plugin {
  const client = join(import.meta.dirname, 'client');
  return {
    name: 'arabic-with-its-screens',
    enforce: 'pre',
    transform(code, id) {
      const [folder, file, name] = relative(client, id.split('?')[0]).split(sep);
      if (folder === 'i18n' && file === 'ar') {
        return `${code}\nimport { addTexts } from '../texts';\naddTexts(${name.replace('.ts', '')});`;
      }
      const speaks = /\b(useLang|translate|phrase)\b/.test(code);
      if (!speaks || !existsSync(join(client, 'i18n/ar', `${folder}.ts`))) return null;
      return `${code}\nimport '/i18n/ar/${folder}';`;
    },
  };
}
