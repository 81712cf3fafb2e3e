import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import typescript from 'typescript-eslint'

/** A folder may import only from the folders below it: modules → designs → service, phone, framework → utils. */
const above = {
  utils: ['service', 'phone', 'framework', 'designs', 'modules'],
  phone: ['service', 'framework', 'designs', 'modules'],
  service: ['framework', 'designs', 'modules'],
  framework: ['service', 'designs', 'modules'],
  designs: ['modules'],
}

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
  Object.entries(above).map(([folder, folders]) => ({
    files: [`src/${folder}/**`],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: folders.map(name => ({
            group: [`@/${name}`, `@/${name}/*`, `../${name}/*`],
            message: `${folder} lies below ${name} and must not know it.`,
          })),
        },
      ],
    },
  })),
)
