/*
 * Sets the lint rules for the whole project: the presets for TypeScript and Vue first, then the
 * project's own choices. Two rules concern imports: one from `scripts` decides which folder may
 * use which, the other sorts them.
 */
import { defineConfig, globalIgnores } from 'eslint/config'
import sortImports from 'eslint-plugin-simple-import-sort'
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'
import importsPointOneWay from './scripts/importsPointOneWay.js'

/**
 * The order counts: where two entries set the same rule for a file, the later one wins, so the
 * project's choices have to follow the presets.
 */
export default defineConfig(
  globalIgnores(['dist', 'android', 'ios', 'bench/limit']),
  typescript.configs.recommended,
  vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: typescript.parser } },
  },
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      // Filters and form rows are shared objects: what draws them also writes them.
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      'vue/component-api-style': ['error', ['script-setup']],
      '@typescript-eslint/no-unused-expressions': ['error', { allowTernary: true, allowShortCircuit: true }],
      'no-undef': 'off',
    },
  },
  {
    plugins: { house: { rules: { importsPointOneWay } }, imports: sortImports },
    rules: {
      'house/importsPointOneWay': 'error',
      // Packages, then what lies elsewhere, then the file's neighbours.
      'imports/imports': ['error', { groups: [['^\\u0000', '^@?\\w', '^@/', '^\\.']] }],
    },
  },
)
