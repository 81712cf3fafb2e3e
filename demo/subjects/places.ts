import type { Company, Subject } from '../company.ts'
import { none, ok, operations } from '../operations.ts'

/** An area with the district, city and province that it lies in. */
interface Area {
  sf: string
  cs: string
  qx: string
  pq: string
}

/** An estate; all its buildings have the same units and floors. */
export interface Estate extends Area {
  xqmc: string
  /** Its address. */
  dz: string
  buildings: number
  units: number
  floors: number
}

declare module '../company.ts' {
  interface Company {
    areas: Area[]
    /** All in the company's own city. */
    estates: Estate[]
  }
}

const regions: Record<string, Record<string, Record<string, string>>> = {
  浙江省: {
    杭州市: {
      西湖区: '翠苑 文新 古荡 三墩 转塘',
      滨江区: '长河 西兴 浦沿',
      拱墅区: '大关 米市巷 祥符',
      上城区: '湖滨 四季青 九堡',
      余杭区: '仓前 良渚 闲林',
      萧山区: '北干 城厢 闻堰',
    },
    宁波市: { 海曙区: '月湖 鼓楼 高桥', 鄞州区: '东柳 中河 下应', 江北区: '孔浦 文教' },
    绍兴市: { 越城区: '塔山 北海 迪荡', 柯桥区: '柯岩 华舍' },
  },
  江苏省: {
    南京市: { 鼓楼区: '华侨路 湖南路', 建邺区: '南苑 兴隆', 江宁区: '百家湖 东山' },
    苏州市: { 姑苏区: '平江 沧浪', 吴中区: '长桥 木渎' },
  },
  上海市: { 上海市: { 浦东新区: '陆家嘴 金桥 张江', 徐汇区: '漕河泾 龙华', 闵行区: '七宝 莘庄' } },
}

const estateNames: Record<string, string> = {
  翠苑: '翠湖花园 文三雅居 学府里',
  文新: '文澜府 嘉绿名邸 丰潭印象',
  古荡: '古荡湾小区 玉泉公寓',
  三墩: '西城时光 兰里家园 双桥明月苑',
  转塘: '之江云筑 象山艺墅',
  长河: '江南春晓 滨康华庭',
  西兴: '星民雅苑 江畔云庐',
  浦沿: '浦乐花苑 钱江映月',
  大关: '大关东苑 运河人家',
  米市巷: '米市里 湖墅名苑',
  祥符: '祥符桥畔 北城映象',
  湖滨: '湖滨一号院 东坡路公寓',
  四季青: '秋涛府 钱塘新语',
  九堡: '九堡家苑 东城时代',
  仓前: '梦溪云邸 仓溪雅筑',
  良渚: '良渚村语 古墩新城',
  闲林: '闲林山水里 五常花语',
  北干: '北干山庄 金城路九号',
}

const count = (number: number) => Array.from({ length: number }, (_, i) => i + 1)

/**
 * What lies at one level within the upper ones; an upper level may name several, joined with ";". Pages also send
 * what they hold at the level itself and below it.
 */
function namesWithin(company: Company, level: keyof Area, within: Partial<Area>) {
  const all = Object.values(levels)
  const above = all.slice(0, all.indexOf(level))
  const found = company.areas.filter(area =>
    above.every(one => !within[one] || within[one].split(';').includes(area[one])),
  )
  const names = [...new Set(found.map(area => area[level]))]
  return ok(names.length ? names.map(mc => ({ mc })) : '')
}

const levels = { '1': 'sf', '2': 'cs', '3': 'qx', '4': 'pq' } as const

export const places: Subject = {
  tables: {
    areas: () =>
      Object.entries(regions).flatMap(([sf, cities]) =>
        Object.entries(cities).flatMap(([cs, districts]) =>
          Object.entries(districts).flatMap(([qx, areas]) =>
            areas.split(' ').map(pq => ({ sf, cs, qx, pq })),
          ),
        ),
      ),
    estates: company =>
      company.areas.flatMap((area, i) =>
        (estateNames[area.pq] ?? '').split(' ').flatMap((xqmc, k) =>
          xqmc && area.cs === '杭州市'
            ? {
                ...area,
                xqmc,
                dz: `${area.pq}路${i * 10 + k * 4 + 8}号`,
                buildings: 6 + (i % 3) * 4,
                units: 2 + (k % 2),
                floors: [11, 18, 6][i % 3]!,
              }
            : [],
        ),
      ),
  },

  operations: operations({
    /** `strLx` 1 provinces, 2 cities, 3 districts, 4 areas. */
    GetSfxxFv: {
      needs: ['lj', 'strToken', 'strLx', 'strSf', 'strCs', 'strQx'],
      answer: ({ company, fields: { strLx, strSf, strCs, strQx } }) =>
        namesWithin(company, levels[strLx as keyof typeof levels], { sf: strSf, cs: strCs, qx: strQx }),
    },
    GetSfxxFv_V1: {
      needs: ['lj', 'strToken', 'strLx', 'strSf', 'strCs', 'strQx'],
      answer: ({ company, fields: { strLx, strSf, strCs, strQx } }) =>
        namesWithin(company, levels[strLx as keyof typeof levels], { sf: strSf, cs: strCs, qx: strQx }),
    },

    /** `strLx` 1 the districts of a city, 2 the areas of several districts. */
    GetQxpqDoubleFv: {
      needs: ['lj', 'strToken', 'strLx', 'strCs'],
      answer: ({ company, fields: { strLx, strCs } }) =>
        strLx === '1' ? namesWithin(company, 'qx', { cs: strCs }) : namesWithin(company, 'pq', { qx: strCs }),
    },

    /** `strLx` 1 districts, 2 areas, 3 the estates of an area, 4 the estates that a name finds. */
    GetQxPqXqFv: {
      needs: ['lj', 'strToken', 'strLx', 'strQx', 'strQxid', 'strPq', 'strPqid', 'strXqmc'],
      answer({ company, fields: { strLx, strQx, strPq, strXqmc } }) {
        const list = (names: string[]) => ok([...new Set(names)].map(mc => ({ mc, id: mc })))
        if (strLx === '1') return list(company.estates.map(one => one.qx))
        if (strLx === '2') return list(company.estates.filter(one => one.qx === strQx).map(one => one.pq))
        const found = company.estates.filter(one =>
          strLx === '3' ? one.qx === strQx && one.pq === strPq : one.xqmc.includes(strXqmc.trim()),
        )
        return ok(found.map(({ xqmc, dz, qx, pq }) => ({ lpmc: xqmc, wydz: dz, qx, pq })))
      },
    },

    /** `strLx` 1 the buildings of an estate, 2 the units of a building, 3 the rooms of a unit. */
    GetDzDyFhFv: {
      needs: ['lj', 'strToken', 'strLx', 'strXqmc', 'strDzmc', 'strDymc', 'strFh'],
      answer({ company, fields: { strLx, strXqmc } }) {
        const estate = company.estates.find(one => one.xqmc === strXqmc)
        if (!estate) return none()
        const rows =
          strLx === '1'
            ? count(estate.buildings).map(number => ({ dzmc: `${number}幢` }))
            : strLx === '2'
              ? count(estate.units).map(number => ({ dymc: `${number}单元` }))
              : count(estate.floors).flatMap(floor => [1, 2, 3, 4].map(door => ({ fh: `${floor}0${door}` })))
        return ok(rows.map((row, i) => ({ id: String(i + 1), ...row })))
      },
    },
  }),
}
