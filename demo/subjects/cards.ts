/*
 * Keeps the employees' business cards and the templates that give them a background. Changes to
 * one's own card go through cardOf, which creates an empty card on first use, while reading never
 * creates one. Picture kinds arrive as numbers that kindOf turns into the field to set or clear.
 * Each change checks its input before it calls cardOf, so a refused request leaves no empty card
 * behind.
 */
import type { Company, Subject } from '../company.ts'
import { isBetween, now, past } from '../dates.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, isOneOf } from './staff.ts'
import { keepFile, picture } from './uploads.ts'

/** The business card of an employee; what was never entered is null. */
interface BusinessCard {
  id: string
  ygbh: string
  cjsj: string
  /** Name, mobile phone, position, e-mail, company, address and main business. */
  xm: string | null
  sjhm: string | null
  zw: string | null
  dzyj: string | null
  gsmc: string | null
  dz: string | null
  zyyw: string | null
  /** Head picture, WeChat code, company logo and professional photo. */
  tx: string | null
  wxewm: string | null
  gslogo: string | null
  zyzp: string | null
  /** The template's id and background. */
  mpmbid: number | null
  /**
   * A copy taken when the template was chosen, so it can differ from what the template holds now.
   */
  mpmbbjt: string | null
}

/** A design for cards: its number, a sample of it, and the background that comes with it. */
interface CardTemplate {
  id: number
  mbyt: string
  mbbjt: string
}

declare module '../company.ts' {
  interface Company {
    /** Nearly everybody's, the newest first; the trainee has none. */
    businessCards: BusinessCard[]
    cardTemplates: CardTemplate[]
  }
}

/**
 * The base of each new card. Its type demands every field but the three left out, so a field added
 * to BusinessCard has to be added here too.
 */
const noCard: Omit<BusinessCard, 'id' | 'ygbh' | 'cjsj'> = {
  xm: null,
  sjhm: null,
  zw: null,
  dzyj: null,
  gsmc: null,
  dz: null,
  zyyw: null,
  tx: null,
  wxewm: null,
  gslogo: null,
  zyzp: null,
  mpmbid: null,
  mpmbbjt: null,
}

const business =
  '翠苑、文新一带二手房买卖与租赁，学区房咨询，房屋置换，按揭贷款和过户全程代办；新房团购每周六上午九点门店集合，专车接送看房，欢迎来电预约。'

/**
 * Needs the templates in place, because it takes one for each card by index.
 */
function seedCards(company: Company): BusinessCard[] {
  // The filter runs first, so the index in the map counts cards, not employees: card index 5
  // belongs to the employee at index 6.
  return company.employees
    .filter((_, i) => i !== 3)
    .map(({ id, ygxm, ygdh, zw, dzyj, zstp, wxewm }, i): BusinessCard => {
      // The sixth stands without template, the seventh without pictures.
      const template = i === 5 ? undefined : company.cardTemplates[i % company.cardTemplates.length]
      // Laid over the nulls of noCard below, so the card that skips them keeps all four pictures
      // null.
      const pictures = { tx: zstp, wxewm, gslogo: picture('emblem-1'), zyzp: picture(`figure-${ygxm}`) }
      return {
        ...noCard,
        id: company.newId(),
        ygbh: id,
        cjsj: past(-i * 3, '10:20'),
        xm: ygxm,
        sjhm: ygdh,
        zw,
        dzyj,
        gsmc: company.gsmc,
        dz: i % 2 ? '杭州市西湖区文一西路 588 号' : '杭州市西湖区学院路与文三路交叉口翠苑大厦东楼 1206 室',
        zyyw: i % 3 ? '二手房买卖、租赁' : business,
        ...(i === 6 ? {} : pictures),
        mpmbid: template?.id ?? null,
        // One template has been redesigned since, and its former background is gone.
        mpmbbjt: (i === 9 ? 'mpmb/missing.png' : template?.mbbjt) ?? null,
      }
    })
}

/** The card of an employee, who gets one with the first text or picture. */
function cardOf(company: Company, user: Employee): BusinessCard {
  // Calling this may add a card, so operations that only read use find instead.
  const card = company.businessCards.find(({ ygbh }) => ygbh === user.id)
  if (card) return card
  const added = { ...noCard, id: company.newId(), ygbh: user.id, cjsj: now() }
  // Put at the front to keep the newest first.
  company.businessCards.unshift(added)
  return added
}

const kinds = { '1': 'tx', '2': 'wxewm', '3': 'gslogo', '4': 'zyzp' } as const
/**
 * Gives undefined for a number outside 1 to 4, although the type doesn't say so. Callers have to
 * test the result before they use it as a field name.
 */
const kindOf = (kind: string) => kinds[kind as keyof typeof kinds]

/**
 * Built once and registered under two names, so both give the whole card, texts and pictures
 * alike. An employee without a card gets none().
 */
const ownCard = operations({
  GetMdmpXqFv: {
    needs: ['lj', 'strToken'],
    answer({ company, user }) {
      const card = company.businessCards.find(({ ygbh }) => ygbh === user.id)
      return card ? ok([card]) : none()
    },
  },
}).GetMdmpXqFv!

export const cards: Subject = {
  tables: {
    // Ids run from 1 to 8, one ahead of the index: the card at index 9 takes index 9 % 8 = 1,
    // which is template 2.
    cardTemplates: () =>
      Array.from({ length: 8 }, (_, i) => ({
        id: i + 1,
        mbyt: `mpmb/sample-${i + 1}.png`,
        mbbjt: `mpmb/ground-${i + 1}.png`,
      })),
    businessCards: seedCards,
  },

  operations: {
    GetMdmpXqFv: ownCard,
    /** The same for its pictures. */
    GetMdmpTpXqFv: ownCard,
    ...operations({
      SetWdmpFv: {
        needs: [
          ...(['lj', 'strToken', 'strXm', 'strSjhm', 'strZw', 'strDzyj', 'strGsmc', 'strDz'] as const),
          ...(['strZyyw', 'strMpshowhtml', 'strMplasthtml'] as const),
        ],
        answer({ company, user, fields }) {
          // Replaces all seven texts at once, so a text sent empty overwrites the old one.
          // Pictures and template stay as they are, and the two html fields are not stored.
          Object.assign(cardOf(company, user), {
            xm: fields.strXm,
            sjhm: fields.strSjhm,
            zw: fields.strZw,
            dzyj: fields.strDzyj,
            gsmc: fields.strGsmc,
            dz: fields.strDz,
            zyyw: fields.strZyyw,
          })
          return ok()
        },
      },

      UpdateWdmpmbFv: {
        needs: ['lj', 'strToken', 'strMbid'],
        answer({ company, user, fields }) {
          // Ids are numbers here but arrive as text, hence the conversion.
          const template = company.cardTemplates.find(({ id }) => String(id) === fields.strMbid)
          if (!template) return refused('0001', '没有这个模板')
          // Id and background are set together, so that the card never pairs one template's id
          // with another's background.
          Object.assign(cardOf(company, user), { mpmbid: template.id, mpmbbjt: template.mbbjt })
          // Written out in full because this reply carries a message of its own.
          return { returnModel: { code: '1000', message: '名片模板设置成功!', value: '' } }
        },
      },

      /** `strTplx` 1 the head picture, 2 the WeChat code, 3 the logo, 4 the professional photo. */
      ModifyWdmptpFv: {
        at: 'filehost',
        needs: ['strDbid', 'lj', 'strToken', 'strTplx', 'file'],
        answer({ company, user, fields, file }) {
          const kind = kindOf(fields.strTplx)
          if (!kind) return refused('0001', '没有这种图片')
          // A new picture takes the place of the former one of the same kind; the other three are
          // untouched.
          cardOf(company, user)[kind] = keepFile(company, file)
          return ok()
        },
      },

      DeleteWdmptpFv: {
        at: 'filehost',
        needs: ['lj', 'strToken', 'strLx'],
        answer({ company, user, fields }) {
          const kind = kindOf(fields.strLx)
          if (!kind) return refused('0001', '没有这种图片')
          // Null is also what a picture that was never entered holds, so both cases look alike
          // afterwards.
          cardOf(company, user)[kind] = null
          return ok()
        },
      },

      GetMpmbListFv: {
        needs: ['lj', 'strToken', 'PageNo', 'PageSize'],
        answer: ({ company, fields }) => page(company.cardTemplates, fields),
      },

      GetMdmpListFv: {
        needs: [
          ...(['lj', 'strToken', 'strBmbh', 'strYgbh', 'strRqlx', 'strKssj', 'strJssj'] as const),
          ...(['PageNo', 'PageSize'] as const),
        ],
        answer({ company, fields }) {
          const { strRqlx, strKssj, strJssj } = fields
          // The dates count only when strRqlx is "cjsj"; with any other value the range is
          // ignored.
          const found = company.businessCards.filter(
            ({ ygbh, cjsj }) =>
              isOneOf(company, ygbh, fields) && (strRqlx !== 'cjsj' || isBetween(cjsj, strKssj, strJssj)),
          )
          return page(found, fields, card => {
            // The owner may be missing, in which case department and name are undefined and the
            // card is still listed.
            const owner = employeeOf(company, card.ygbh)
            return { ...card, bmbh: owner?.bmbh, ygmc: owner?.ygxm }
          })
        },
      },

      /** Deletes a card, in spite of its name. */
      ModifyWdmpFv: {
        at: 'filehost',
        needs: ['lj', 'strToken', 'strMpid'],
        answer({ company, user, fields }) {
          const card = company.businessCards.find(({ id }) => id === fields.strMpid)
          // The right is tested against the card's owner, not the user's own id. An unknown card
          // and a missing right give the same refusal.
          if (!card || !may(company, user, '我的名片', '删除', card.ygbh)) return refused('0001', '删除失败')
          // Puts a new array in place of the old one, so the table has to be read from company
          // again afterwards.
          company.businessCards = company.businessCards.filter(other => other !== card)
          return ok()
        },
      },
    }),
  },
}
