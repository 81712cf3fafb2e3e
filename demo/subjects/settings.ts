/*
 * Holds each company's settings as a map from name to text, together with the picture places of
 * its home page, and lets clients read and change both. The reading operations check no right,
 * while the three that write ask mayChangeFace before they touch anything. An uploaded file goes
 * through keepFile, and what that returns is stored as the setting's text or the slot's picture.
 */
import type { Company, Subject } from '../company.ts'
import { ok, operations, refused } from '../operations.ts'
import { roleSetting } from './rights.ts'
import type { Employee } from './staff.ts'
import { keepFile, picture } from './uploads.ts'

/** One picture place of the app's home page. */
interface FaceSlot {
  id: string
  ggmc: string
  ggtplj: string
}

declare module '../company.ts' {
  interface Company {
    /** The company's settings, by name. */
    settings: Record<string, string>
    faceSlots: FaceSlot[]
  }
}

/**
 * A function rather than a constant, so that each refusal is a fresh reply object.
 */
const noRight = () => refused('1001', '该用户没有修改权限')
/**
 * The right is missing only when the role setting is exactly "0"; any other value lets the change
 * through.
 */
const mayChangeFace = (company: Company, user: Employee) => roleSetting(company, user, 'jjrxcxpz') !== '0'

export const settings: Subject = {
  tables: {
    settings: company => ({
      小程序名称: company.gsmc.slice(0, 4),
      小程序图标: picture('company-sign'),
      跟进内容字数限制: '6',
      跟进内容关键字设置: '无人接听,测试',
    }),
    faceSlots: company =>
      [1, 2, 3].map(number => ({
        id: company.newId(),
        ggmc: `顶端图片切换${number}`,
        ggtplj: picture(`banner-${number}`),
      })),
  },

  operations: operations({
    GetGgwgllistXqFv: {
      needs: ['lj', 'strDbid'],
      // The app's name and icon travel with the first slot; the later ones carry empty strings, so
      // that the rows have the same shape.
      answer: ({ company }) =>
        ok(
          company.faceSlots.map((slot, i) => ({
            ...slot,
            xcxname: i ? '' : company.settings['小程序名称'],
            xcxtb: i ? '' : company.settings['小程序图标'],
          })),
        ),
    },

    /** `strCsmc` may name several settings, joined with ",". */
    GetSysteminiFv: {
      needs: ['lj', 'strToken', 'strCsmc', 'strDbid'],
      // The answer has one row per asked name, in the order asked. A name without a setting gets
      // an empty text instead of an error.
      answer: ({ company, fields }) =>
        ok(fields.strCsmc.split(',').map(csmc => ({ csmc, csnr: company.settings[csmc] ?? '' }))),
    },

    ModifySysteminiFv: {
      needs: ['lj', 'strToken', 'strCsmc', 'strCsnr', 'strDbid'],
      answer({ company, user, fields }) {
        if (!mayChangeFace(company, user)) return noRight()
        company.settings[fields.strCsmc] = fields.strCsnr
        return ok()
      },
    },

    UploadImageByCsmcFv: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strDbid', 'strCsmc', 'file'],
      answer({ company, user, fields, file }) {
        if (!mayChangeFace(company, user)) return noRight()
        company.settings[fields.strCsmc] = keepFile(company, file)
        return ok()
      },
    },

    AddGgwFileFv: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strDbid', 'strCsmc', 'strid', 'file'],
      answer({ company, user, fields, file }) {
        if (!mayChangeFace(company, user)) return noRight()
        const slot = company.faceSlots.find(one => one.id === fields.strid)
        if (!slot) return refused('0001', '没有这个图片位置')
        // The slot is changed in place and keeps its id, so the next reading of the slots shows
        // the new picture.
        slot.ggtplj = keepFile(company, file)
        return ok()
      },
    },
  }),
}
